#pragma once

// The lessons, each a routine in the overlay's steps, and what they share. A lesson keeps no count of its steps: it
// reads from the saved museum which of its stages are still needed.

#include "core/base/SystemDefine.h"
#include "core/config/MuseumStore.h"
#include "engine/ui/Button.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "modes/museum/tutorials/UIFloorTutorialFirstWindow.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel::museum {

using Overlay = UIFloorTutorialFirstWindow;

// Does nothing for a number that has no lesson.
Routine RunLesson(int index, Overlay& overlay);

// FloorLessons.cpp
Routine Tutorial_First(Overlay& overlay);
Routine Tutorial_Second(Overlay& overlay);
Routine Tutorial_Second2(Overlay& overlay);
Routine Tutorial_Decoration(Overlay& overlay);
Routine Tutorial_StartFromMuseum(Overlay& overlay);

// StaffLessons.cpp
Routine Tutorial_Third(Overlay& overlay);
Routine Tutorial_Event(Overlay& overlay);
Routine Tutorial_12(Overlay& overlay);
Routine Tutorial_13(Overlay& overlay);

// PetLessons.cpp
Routine Tutorial_Pet(Overlay& overlay);
Routine Tutorial_Pet2(Overlay& overlay);
Routine Tutorial_10(Overlay& overlay);
Routine Tutorial_11(Overlay& overlay);

// The usual radius of a highlight.
constexpr float spot = 150;

// The overlay goes with the page.
inline MuseumRect& Page() {
    return *MuseumRect::I();
}

// The first floor's entry of the save, and that of one of its stands. Both end the lesson when there is none.
const FloorInfo& FirstFloor();
const TableInfo& FirstFloorStand(int id);
// Such a player needs none of the first lessons.
bool HasSecondFloor();
// Of the first floor: they take no taps.
void ForbidStands(bool forbid);

// Null unless it is shown.
template <class Window> Window* Shown(WindowID id) {
    const UICenterMasterManager& windows = UICenterMasterManager::I();
    return windows.HasWindowShown(id) ? windows.GetGameWindowScript<Window>(id) : nullptr;
}

// Finds a control of a window, by a field or a getter of its class.
template <class Window, class Member> auto In(WindowID id, Member Window::* control) {
    return [=] {
        Window* window = Shown<Window>(id);
        return window ? std::invoke(control, window) : nullptr;
    };
}

// The same for the page.
template <class Member> auto OnPage(Member MuseumRect::* control) {
    return [=] { return std::invoke(control, Page()); };
}

// Turns a finder of components into one of their nodes.
template <class Find> auto NodeOf(Find find) {
    return [=] {
        const Component* found = find();
        return found ? &found->GetNode() : nullptr;
    };
}

} // namespace vistrel::museum
