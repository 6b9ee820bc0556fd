#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "host/text/I18n.h"
#include "host/text/TextHolders.h"
#include "shell/hub/TaskTipManager.h"
#include "shell/menu/MenuTest.h"
#include "shell/player/TaskContexts.h"
#include "shell/player/TaskTables.h"
#include "shell/shop/tasks/TaskItem.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {
namespace {

class TaskTipTest : public MenuTest {};

TEST_F(TaskTipTest, ABannerHidesNoButtonOfAWideWindow) {
    Start();
    TaskTipManager::I().CanPushMainTask = true;
    const std::pair<WindowID, Action> pages[] = {
        {WindowID_Menu, [] { Menu().GotoTargetPanel(PanelID::Decode); }},
        {WindowID_Menu, [] { Menu().GotoTargetPanel(PanelID::Challenge); }},
        {WindowID_Chapter, [] { Windows().ShowWindow(WindowID_Chapter, ChapterContextData{.chapterId = 3}); }},
        {WindowID_FestivalChapter, [] { Windows().ShowWindow(WindowID_FestivalChapter); }},
    };
    for (const Vec2 size : {Vec2{1600, 900}, Vec2{1024, 768}})
        for (const auto& [page, open] : pages) {
            SCOPED_TRACE(Concat(WindowName(page), " at ", size.x));
            Screen::I().pixelSize = size;
            GameCenterController::I().ReturnToMenuWindow();
            open();
            Wait(2);
            TaskTipEvent::Trigger({TaskTipEvent::PushEvent,
                                   TaskHelper::TaskType::Main,
                                   {.taskId = 1, .taskTargetType = TaskTarget::TargetFound, .logicValue = "20"}});
            Wait(1);
            ASSERT_TRUE(Windows().HasWindowShown(WindowID_TaskTip));
            const Rect banner = Find("UITaskTipWindow/Container")->WorldBounds();
            for (const Button* button : Windows().GetGameWindow(page)->GetNode().GetAll<Button>(false))
                EXPECT_FALSE(button->GetNode().WorldBounds().Overlaps(banner)) << button->GetNode().Path();
            Wait(2.5);
            EXPECT_FALSE(Windows().HasWindowShown(WindowID_TaskTip));
        }
}

TEST_F(TaskTipTest, ABannerAlsoGoesOverAResultThatOpensAfterIt) {
    Start();
    Windows().ShowWindow(
        WindowID_TaskTip,
        TaskTipContextData{.TaskTipEvent = {.TaskConfig = {.taskTargetType = TaskTarget::TargetFound}}});
    Wait(1);
    Time::BeginEra();
    Time::StandStill(true);
    Wait(2.5);
    EXPECT_FALSE(Windows().HasWindowShown(WindowID_TaskTip));
}

TEST_F(TaskTipTest, ABannerHasRoomForEveryTaskInEveryLanguage) {
    Start();
    Windows().ShowWindow(
        WindowID_TaskTip,
        TaskTipContextData{.TaskTipEvent = {.TaskConfig = {.taskTargetType = TaskTarget::TargetFound}}});
    Label& description = *Find("UITaskTipWindow/Container/Description")->Get<Label>();
    for (const SystemLanguageExtend language : I18n::I().CurrentHolder().Languages()) {
        I18n::I().SetCurrentLanguageExtend(language);
        for (const auto family : {TaskHelper::TaskType::Main, TaskHelper::TaskType::Pet})
            for (const TaskTables::Group& group : TaskTables::I().Groups(family))
                for (const TaskList& list : group)
                    for (const TaskConfig& task : list.TaskConfigs) {
                        description.SetText(TaskItem::FormatDescribe(task.taskTargetType, task.logicValue));
                        EXPECT_FALSE(description.IsTruncated()) << language.Name << ": " << description.Text();
                    }
    }
}

} // namespace
} // namespace vistrel
