#include "engine/ui/Button.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"
#include "support/StartedGameTest.h"

namespace vistrel {
namespace {

// The sample of every window that can lie over others. Levels and the menu have tests of their own.
class BackKeyTest : public StartedGameTest, public testing::WithParamInterface<std::string> {
protected:
    // The key must not answer these: they show an outcome or a reward, ask something that needs an answer, or load.
    static constexpr std::string_view blocked[] = {"AcquireHead",
                                                   "AcquireItem",
                                                   "AcquireLevelPiece",
                                                   "AcquireTaskFragment",
                                                   "Confirm",
                                                   "FifthGameOver",
                                                   "FifthLevelInterval",
                                                   "ForceQuitWindow",
                                                   "GameSuccessB",
                                                   "GameTypeSelectWindow",
                                                   "Load",
                                                   "MuseumLoadWindow",
                                                   "Promotion",
                                                   "PVPError",
                                                   "PVPErrorFail",
                                                   "PVPFail",
                                                   "PVPSuccess",
                                                   "UnlockLevelByPropWindow",
                                                   "UnlockModeWindow"};

    UIWindowBase& Open() {
        EXPECT_TRUE(OpenSampleWindow(GetParam()));
        UIWindowBase& window = *UICenterMasterManager::I().ShownWindows().back();
        Wait(3);
        host.ClearTraffic();
        return window;
    }

    static Node* CloseButton(const Node& window) {
        for (const Button* button : window.GetAll<Button>(false))
            for (const std::string_view name : {"Close", "close", "closeBtn", "giveupBtn", "Cancel", "No", "Later"})
                if (button->GetNode().name == name)
                    return &button->GetNode();
        return nullptr;
    }

    // The windows that are left, and what the host was told.
    std::string Outcome() {
        Wait(2);
        std::string outcome;
        for (const Ref<UIWindowBase>& window : UICenterMasterManager::I().ShownWindows())
            outcome += WindowName(window->ID()) + " ";
        for (const int key : host.ReceivedKeys())
            outcome += Concat(key, " ");
        return outcome;
    }
};

TEST_P(BackKeyTest, DoesWhatTheCloseButtonDoes) {
    const Ref<UIWindowBase> window = Open();
    if (window->windowData.isNotice || dynamic_cast<ILevelWindow*>(window.Get()))
        return;
    const bool hasButton = CloseButton(window->GetNode());
    Back();
    const std::string byKey = Outcome();
    const bool isBlocked = std::ranges::count(blocked, GetParam()) > 0;
    if (isBlocked || !hasButton) {
        EXPECT_EQ(window && window->IsShown(), isBlocked);
        return;
    }
    StartAgain();
    Tap(*CloseButton(Open().GetNode()));
    EXPECT_EQ(byKey, Outcome());
}

std::vector<std::string> WindowsOverOthers() {
    RegisterRooms();
    std::vector<std::string> names;
    for (const WindowRow& row : WindowTable::I().Rows())
        if (row.id > WindowID_BigMapMode && row.id != WindowID_Menu && row.id != WindowID_PVPDifferentMode)
            names.emplace_back(row.name);
    Singles::DropAll();
    return names;
}

INSTANTIATE_TEST_SUITE_P(Windows, BackKeyTest, testing::ValuesIn(WindowsOverOthers()),
                         [](const auto& info) { return info.param; });

using EarlyBackKeyTest = StartedGameTest;

TEST_F(EarlyBackKeyTest, ClosesAWindowThatIsStillSlidingIn) {
    UICenterMasterManager::I().ShowWindow(WindowID_Settting);
    Frames(3);
    Back();
    WaitUntilGone("UISettingWindow");
}

} // namespace
} // namespace vistrel
