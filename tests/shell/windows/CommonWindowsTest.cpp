#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/common/UILoadWindow.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

class CommonWindowsTest : public GameTest {
protected:
    static UICenterMasterManager& Manager() { return UICenterMasterManager::I(); }

    void Ask() {
        Manager().ShowWindow(WindowID_Confirm, ConfirmContextData{.text = "Really?",
                                                                  .closeCallback = [this] { answers += "no "; },
                                                                  .confirmCallback = [this] { answers += "yes "; }});
    }

    std::string answers;
};

TEST_F(CommonWindowsTest, APopupRunsItsFirstChoiceOnceAfterItHasGone) {
    Ask();
    Tap("UIConfirmWindow/Confirm");
    TapAt(MiddlePixel(*Find("UIConfirmWindow/Cancel")));
    Manager().CloseWindow(WindowID_Confirm);
    EXPECT_EQ(answers, "");
    Wait(1);
    EXPECT_EQ(answers, "yes ");
    EXPECT_FALSE(Manager().GetGameWindow(WindowID_Confirm));
}

TEST_F(CommonWindowsTest, APopupClosedWithoutAChoiceDeclinesUnlessItIsSweptAway) {
    Ask();
    Tap("UIConfirmWindow/Close");
    Wait(1);
    EXPECT_EQ(answers, "no ");

    Ask();
    Manager().HideAllShownWindow(true);
    Wait(1);
    EXPECT_EQ(answers, "no ");
}

TEST_F(CommonWindowsTest, AChoiceMayOpenTheSameWindowAfresh) {
    Manager().ShowWindow(WindowID_Confirm, ConfirmContextData{.confirmCallback = [this] { Ask(); }});
    Tap("UIConfirmWindow/Confirm");
    Wait(1);
    EXPECT_NE(TextOf(WaitFor("UIConfirmWindow")).find("Really?"), std::string::npos);
    Tap("UIConfirmWindow/Confirm");
    Wait(1);
    EXPECT_EQ(answers, "yes ");
}

TEST_F(CommonWindowsTest, AShowWithoutItsRecordLeavesNothingBehind) {
    ExpectError("Vexel:WindowID_Confirm:ShowWindow:it needs a ConfirmContextData");
    Manager().ShowWindow(WindowID_Confirm);
    EXPECT_FALSE(Find("UIConfirmWindow"));
}

TEST_F(CommonWindowsTest, ATooltipLetsTapsThroughAndStartsItsTimeAgain) {
    GameUtility::ShowTip("First");
    Wait(1.5);
    EXPECT_TRUE(Input::I().RayCast(MiddlePixel(*Find("Bubble"))).empty());
    GameUtility::ShowTip("Second");
    Wait(1.5);
    EXPECT_EQ(Trim(TextOf(WaitFor("Bubble"))), "Second");
    Wait(1);
    EXPECT_FALSE(Manager().HasWindowShown(WindowID_Tooltip));
}

TEST_F(CommonWindowsTest, APointingTooltipStaysOnScreenBesideItsTargetAndLeadsOn) {
    for (const char* corner : {"top-right", "bottom-left"}) {
        Node& target = Make(Concat(R"({"size": 200, "anchor": ")", corner, "\"}"), Manager().UINormalWindowRoot());
        Manager().ShowWindow(WindowID_Tooltip, TooltipContextData{.context = GameUtility::GetText("LoadTip_Decode"),
                                                                  .targetTf = target,
                                                                  .type = TooltipContextData::pointing,
                                                                  .gotoAction = [this] { answers += "go "; }});
        Wait(0.5);
        const Rect bubble = Find("Bubble")->WorldBounds();
        EXPECT_EQ(bubble.Intersection(Manager().CanvasTf().WorldBounds()), bubble);
        EXPECT_FALSE(bubble.Overlaps(target.WorldBounds()));
        Tap("Bubble");
        Wait(0.3);
        EXPECT_FALSE(Find("Bubble"));
    }
    EXPECT_EQ(answers, "go go ");

    Manager().ShowWindow(WindowID_Tooltip, TooltipContextData{.context = "?", .gotoAction = [] {}});
    Manager().ShowWindow(WindowID_Confirm, ConfirmContextData{.text = "?"});
    Wait(0.3);
    EXPECT_FALSE(Find("Bubble")) << "it would take the taps of the window below";
}

TEST_F(CommonWindowsTest, TheLoadingScreenIsDrivenByItsCaller) {
    Manager().ShowWindow(WindowID_Load, LoadContextData{.closeCallback = [this] { answers += "leave "; }});
    const Image& bar = *Find("process/Image")->Get<Image>();
    for (const auto& [value, fill] : {std::pair{-1.f, 0.2f}, {0.5f, 0.6f}, {3.f, 1.f}}) {
        Manager().GetGameWindowScript<UILoadWindow>(WindowID_Load)->SetProcess(value);
        EXPECT_FLOAT_EQ(bar.fillAmount, fill);
    }
    Tap("UILoadWindow/close");
    EXPECT_EQ(answers, "leave ");
    EXPECT_TRUE(Manager().HasWindowShown(WindowID_Load));

    Manager().CloseWindow(WindowID_Load);
    for (const int index : {2, 3, 4, 10, 99}) {
        Manager().ShowWindow(WindowID_Load, LoadContextData{.index = index});
        EXPECT_FLOAT_EQ(bar.fillAmount, 0.2f);
        EXPECT_FALSE(Find("UILoadWindow/close"));
    }
}

} // namespace
} // namespace vistrel
