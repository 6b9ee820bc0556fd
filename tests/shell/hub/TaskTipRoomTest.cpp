#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectClip.h"
#include "engine/ui/ScrollView.h"
#include "shell/hub/TaskTipManager.h"
#include "shell/hub/facade/BigMapMiddlewareUtil.h"
#include "shell/menu/MenuTest.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {
namespace {

class TaskTipRoomTest : public MenuTest {
public:
    // As far as lists and pages leave it in view.
    static Rect Seen(const Node& node) {
        Rect seen = node.WorldBounds();
        for (const Node* above = node.Parent(); above; above = above->Parent())
            if (above->Get<RectClip>())
                seen = seen.Intersection(above->WorldBounds());
        return seen;
    }

    static void ExpectNothingIsCovered(const Node& page) {
        const Rect banner = Find("UITaskTipWindow/Container")->WorldBounds();
        const auto expectFree = [&](const Node& node) {
            const Rect seen = Seen(node);
            EXPECT_TRUE(seen.Size().x <= 0 || seen.Size().y <= 0 || !seen.Overlaps(banner)) << node.Path();
        };
        for (const Label* label : page.GetAll<Label>(false))
            if (!label->Text().empty())
                expectFree(label->GetNode());
        for (const Button* button : page.GetAll<Button>(false))
            expectFree(button->GetNode());
    }

    void ShowBanner() {
        TaskTipManager::I().CanPushMainTask = true;
        TaskTipEvent::Trigger({TaskTipEvent::PushEvent,
                               TaskHelper::TaskType::Main,
                               {.taskId = 1, .taskTargetType = TaskTarget::TargetFound, .logicValue = "20"},
                               "20"});
        ASSERT_TRUE(RunUntil([] { return Windows().HasWindowShown(WindowID_TaskTip); }, 3));
        Wait(1);
    }
};

TEST_F(TaskTipRoomTest, ABannerCoversNothingOnAnyPageAndAtAnySize) {
    Start();
    const std::pair<WindowID, Action> pages[] = {
        {WindowID_Menu, [] { Menu().GotoTargetPanel(PanelID::Decode); }},
        {WindowID_Menu, [] { Menu().GotoTargetPanel(PanelID::Different); }},
        {WindowID_Menu, [] { Menu().GotoTargetPanel(PanelID::Challenge); }},
        {WindowID_Menu, [] { Menu().GotoTargetPanel(PanelID::AIFind); }},
        {WindowID_Chapter, [] { Windows().ShowWindow(WindowID_Chapter, ChapterContextData{.chapterId = 3}); }},
        {WindowID_FestivalChapter, [] { Windows().ShowWindow(WindowID_FestivalChapter); }},
    };
    for (const Vec2 size : {Vec2{540, 960}, Vec2{1600, 900}, Vec2{1024, 768}})
        for (const auto& [page, open] : pages) {
            SCOPED_TRACE(Concat(WindowName(page), " at ", size.x));
            Screen::I().pixelSize = size;
            GameCenterController::I().ReturnToMenuWindow();
            open();
            Wait(2);
            ShowBanner();
            ExpectNothingIsCovered(Windows().GetGameWindow(page)->GetNode());
            Wait(3.5);
            EXPECT_FALSE(Windows().HasWindowShown(WindowID_TaskTip));
            for (const ScrollView* list : Windows().GetGameWindow(page)->GetNode().GetAll<ScrollView>(false))
                EXPECT_EQ(list->GetNode().GetInsets().bottom, 0);
        }
}

TEST_F(TaskTipRoomTest, NoCardMovesWhenABannerComesOrGoes) {
    Screen::I().pixelSize = {540, 960};
    StartOn(PanelID::Different);
    ScrollView& list = *Find("DifferentRect/List/Viewport")->Get<ScrollView>();
    for (const bool isAtEnd : {false, true}) {
        Vec2 place = list.Content().WorldPosition();
        ShowBanner();
        EXPECT_EQ(list.Content().WorldPosition(), place);
        if (isAtEnd)
            list.SetNormalizedPosition({0, 0});
        place = list.Content().WorldPosition();
        Wait(4);
        EXPECT_FALSE(Windows().HasWindowShown(WindowID_TaskTip));
        EXPECT_EQ(list.Content().WorldPosition(), place);
    }
}

TEST_F(TaskTipRoomTest, ABannerWaitsForWhatIsDueOnEnteringAlsoWhereAListLoadsFaster) {
    StartOn(PanelID::AIFind);
    Windows().ShowWindow(WindowID_Chapter, ChapterContextData{.chapterId = 3});
    BigMapMiddlewareUtil::ReleaseAll(); // as a level does
    GameCenterController::I().ReturnToMenuWindow();
    Wait(0.6);
    EXPECT_FALSE(UnaskedQueue::I().IsIdle());
    Wait(1);
    EXPECT_TRUE(UnaskedQueue::I().IsIdle());
}

TEST_F(TaskTipRoomTest, ABannerFollowsThePlayerToAnotherPage) {
    Start();
    for (const Vec2 size : {Vec2{540, 960}, Vec2{1600, 900}})
        for (const WindowID page : {WindowID_Chapter, WindowID_FestivalChapter}) {
            SCOPED_TRACE(Concat(WindowName(page), " at ", size.x));
            Screen::I().pixelSize = size;
            GameCenterController::I().ReturnToMenuWindow();
            Wait(2);
            ShowBanner();
            Windows().ShowWindow(page, ChapterContextData{.chapterId = 3});
            Wait(1);
            EXPECT_TRUE(Windows().HasWindowShown(WindowID_TaskTip));
            ExpectNothingIsCovered(Windows().GetGameWindow(page)->GetNode());
            Wait(3);
        }
}

} // namespace
} // namespace vistrel
