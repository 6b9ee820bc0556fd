#include "shell/windows/UnaskedQueue.h"

#include "engine/base/Time.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"

#include <span>

namespace vistrel {

template class ZuSingleton<UnaskedQueue>;
namespace {

// Some windows follow each other after a short pause, and nothing may slip in between.
constexpr float restSeconds = 0.4f;

constexpr WindowID pages[] = {WindowID_Menu, WindowID_Chapter, WindowID_FestivalChapter, WindowID_HalloweenThemeWindow,
                              WindowID_ChristmasThemeWindow};
// Too slight to be in the way.
constexpr WindowID tips[] = {WindowID_Tooltip, WindowID_UnlockModeConditionTipWindow, WindowID_TaskTip};

bool IsAmong(std::span<const WindowID> windows, WindowID id) {
    return std::ranges::count(windows, id) > 0;
}

// Perhaps under popups. A level hides it.
bool IsPageShown() {
    const UICenterMasterManager* manager = UICenterMasterManager::Find();
    return manager && std::ranges::any_of(manager->ShownWindows(),
                                          [](const auto& window) { return IsAmong(pages, window->ID()); });
}

bool IsPageInFront() {
    return IsPageShown() && std::ranges::all_of(UICenterMasterManager::I().ShownWindows(), [](const auto& window) {
               return IsAmong(pages, window->ID()) || IsAmong(tips, window->ID());
           });
}

} // namespace

void UnaskedQueue::Add(Owner owner, Show show) {
    entries.push_back({std::move(owner), std::move(show)});
}

void UnaskedQueue::ShowGift(Show show) {
    if (gate.IsOpen() && IsPageShown())
        show();
    else
        Add(Owner::None(), std::move(show));
}

void UnaskedQueue::AddUrgent(Show show) {
    entries.push_back({Owner::None(), std::move(show), true});
}

bool UnaskedQueue::IsFree() const {
    return gate.IsOpen() && freeSeconds >= restSeconds && IsPageInFront();
}

void UnaskedQueue::OnResult(Node& node) {
    result = node;
    resultSeconds = 0;
}

// Whoever plays from level to level sees no page for hours.
void UnaskedQueue::ShowUrgent() {
    constexpr float starSeconds = 2; // the new ones land first
    resultSeconds += Time::UnscaledDelta();
    const auto urgent = std::ranges::find(entries, true, &Entry::isUrgent);
    if (urgent == entries.end() || !result || !result->IsActive() || resultSeconds < starSeconds)
        return;
    // What is played in the menu's place holds the gate to its end.
    const UIWindowBase* front = UICenterMasterManager::I().FrontWindow();
    const bool isOverMenu = front && front->ID() == WindowID_Menu;
    const bool isInFront = front && &front->GetNode() == result.Get() && !front->IsClosing() && gate.IsOpen();
    if (!isOverMenu && !isInFront)
        return;
    const Show show = std::move(urgent->show);
    entries.erase(urgent);
    Guard("what is urgent", [&] { show(); });
}

void UnaskedQueue::LateUpdate() {
    ShowUrgent();
    freeSeconds = IsPageInFront() ? freeSeconds + Time::UnscaledDelta() : 0;
    for (isShowing &= !IsPageInFront(); !isShowing && !entries.empty() && IsFree();) {
        const Entry next = std::move(entries.front());
        entries.pop_front();
        if (next.owner.IsAlive())
            Guard("what comes unasked", [&] { isShowing = next.show(); });
    }
}

} // namespace vistrel
