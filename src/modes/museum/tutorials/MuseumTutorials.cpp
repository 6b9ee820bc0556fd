#include "modes/museum/tutorials/MuseumTutorials.h"

#include "core/base/SystemDefine.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/tutorials/UIFloorTutorialFirstWindow.h"
#include "shell/hub/GameCenterController.h"

namespace vistrel::museum {

int MuseumTutorials::Current() const {
    const UIFloorTutorialFirstWindow* overlay = GameCenterController::I().MuseumTutorialWindow();
    return overlay ? overlay->Lesson() : 0;
}

void MuseumTutorials::Start(const TutorialContextData& lesson) {
    if (const MuseumRect* page = MuseumRect::I(); !page || !page->IsRunning())
        return;
    Abort(Current());
    GameCenterController::I().GetMuseumTutorialWindow().ShowWindow(lesson);
}

void MuseumTutorials::StartOnce(int lesson) {
    if (SystemDefine::CompletedMuseumTutorial(lesson))
        return;
    SystemDefine::WriteMuseumTutorial(lesson);
    Start({.index = lesson});
}

void MuseumTutorials::ShowOutside(UnaskedQueue::Show show) const {
    if (IsRunning())
        UnaskedQueue::I().Add(Owner::None(), std::move(show));
    else
        show();
}

void MuseumTutorials::Abort(int lesson) {
    if (auto* overlay = GameCenterController::I().MuseumTutorialWindow(); overlay && overlay->Lesson() == lesson)
        overlay->DestoryWindow();
}

void MuseumTutorials::NoteEarlyEnd(int lesson) {
    if (!endedEarly.insert(lesson).second)
        SystemDefine::WriteMuseumTutorial(lesson);
}

} // namespace vistrel::museum
