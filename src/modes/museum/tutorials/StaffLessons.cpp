// The lessons on both staff systems, and the one on events, to which the first of them leads.

#include "modes/museum/events/EventItems.h"
#include "modes/museum/events/EventWindow.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/staff/UIAvatar2WIndow.h"
#include "modes/museum/staff/UIFloorSupervisorWindow.h"
#include "modes/museum/staff/UIMuseumAvatarBookWindow.h"
#include "modes/museum/staff/UIMuseumAvatarEnlistWindow.h"
#include "modes/museum/tutorials/Lessons.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

bool HasRecruit() {
    return std::ranges::any_of(MuseumStore::I().museumAvatarSaveData.avatarPairs,
                               [](const auto& member) { return member.second > 0; });
}

Routine Recruit(Overlay& overlay) {
    co_await overlay.Announce("ThirdTutorial/adminHelp", 2);
    co_await overlay.Click(OnPage(&MuseumRect::SupervisorBtn), {.highlight = spot, .mirrored = true});
    co_await Seconds{1};
    co_await overlay.Click(In(WindowID_MuseumAvatarBook, &UIMuseumAvatarBookWindow::GetfreeGetBtn), {});
    overlay.Report(1);
    co_await Seconds{1.6};
    co_await overlay.Click(In(WindowID_MuseumAvatarEnlist, &UIMuseumAvatarEnlistWindow::GetOKBtn), {});
    overlay.Report(2);
    co_await overlay.Click(In(WindowID_MuseumAvatarBook, &UIMuseumAvatarBookWindow::GetCloseBtn), {});
}

Routine AssignSupervisor(Overlay& overlay) {
    Page().CloseScrollRect(false);
    co_await overlay.Click(OnPage(&MuseumRect::GetFirstFloorAdminBtn), {.highlight = spot, .mirrored = true});
    ProfitManager::I().AvatarTutorial = true;
    co_await Seconds{1};
    MuseumEventManager::I().IsTutorial = true;
    co_await overlay.Click(In(WindowID_MuseumFloorSupervisorWindow, &UIFloorSupervisorWindow::GetFirstAdminAssignBtn),
                           {});
    overlay.Report(3);
}

} // namespace

Routine Tutorial_Third(Overlay& overlay) {
    if (!HasSecondFloor()) {
        if (!HasRecruit())
            co_await Recruit(overlay);
        if (FirstFloor().admin_ID <= 0)
            co_await AssignSupervisor(overlay);
    }
    SystemDefine::WriteMuseumTutorial(MuseumTutorials::Staff);
}

// The events' engine aborts it when the star's time is over.
Routine Tutorial_Event(Overlay& overlay) {
    const auto tip = [] {
        const ManEventItem* widget = MuseumEventManager::I().manEventItem.Get();
        return widget ? widget->tipImageBtn : nullptr;
    };
    co_await overlay.Guide(NodeOf(tip), {.highlight = spot},
                           [] { return Shown<EventWindow>(WindowID_MuseumFoundStarWindow); });
    overlay.Report(1);
    co_await Seconds{0.6};
    co_await overlay.Click(In(WindowID_MuseumFoundStarWindow, &UIMuseumFoundStarWindow::GetfreeGetBtn), {});
    overlay.Report(2);
    Page().CheckShowUIMuseumGroupTipWindow();
}

Routine Tutorial_12(Overlay& overlay) {
    co_await NextFrame{};
    overlay.Say("Avatar2guide_1", -200);
    co_await overlay.WaitForAnyTap(1, &Page().SupervisorBtn->GetNode());
}

Routine Tutorial_13(Overlay& overlay) {
    const auto freeBtn = [findCard = In(WindowID_Avatar2Window, &UIAvatar2WIndow::GetAvatarItem)] {
        const AvatarItem* card = findCard();
        return card ? card->GetFreeBtn() : nullptr;
    };
    if (!freeBtn())
        co_return;
    overlay.Say("Avatar2guide_2", -650);
    co_await overlay.Click(freeBtn, {.highlight = spot});
    overlay.Say("Avatar2guide_3", -200);
    co_await overlay.WaitForAnyTap(0);
}

} // namespace vistrel::museum
