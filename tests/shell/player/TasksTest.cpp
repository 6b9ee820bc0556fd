#include "core/config/ConfigurationManager.h"
#include "engine/io/Resources.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/PlayerTest.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/RedDotHelper.h"
#include "shell/player/TaskTables.h"

namespace vistrel {
namespace {

constexpr auto mainTasks = TaskHelper::TaskType::Main;

class Tasks : public PlayerTest {
public:
    // Makes a single task, with the id 1, the only main one.
    void UseTask(int type, std::string_view logicValue, int amount) {
        Resources::I().Override(
            "Configs/TaskDataConfig",
            R"([{"TaskGroupID": 1, "TaskGroupType": 1, "lists": [{"TaskListID": 1, "tasks": [1]}]}])");
        Resources::I().Override("Configs/TaskDetailDataConfig",
                                Concat(R"([{"taskId": 1, "taskTargetType": )", type, R"(, "logicValue": ")", logicValue,
                                       R"(", "showValue": ")", amount, "\"}]"));
        Resources::I().Override("Configs/TaskDataConfig_1", "[]");
        TaskTables::Replace(std::make_unique<TaskTables>());
        KeyValueUtils::DeleteAll();
    }

    static TaskList FirstList() { return TaskHelper::GetCurrentViewTasks(mainTasks).at(0); }

    static void Claim(const TaskList& list) {
        for (const TaskConfig& task : list.TaskConfigs)
            TaskHelper::SetTaskAcquired(task.taskId);
    }
};

TEST_F(Tasks, EachTargetCountsItsOwnWay) {
    struct Case {
        int type;
        const char* logicValue;
        std::vector<const char*> values;
        int progress;
    };
    const Case cases[] = {
        {TaskTarget::TargetFound, "10", {"", "1", "3", "-2", "nonsense"}, 5},
        {TaskTarget::CoinsEarned, "10", {R"({"TempValue": 4, "Unit": 7})"}, 10},
        {TaskTarget::DecodeChapterFind, "2,10", {"2,1", "1,1", "2,1"}, 2},
        {TaskTarget::DecodeLevel, "4", {"", ""}, 0},
    };
    for (const Case& c : cases) {
        UseTask(c.type, c.logicValue, 10);
        TaskHelper::UpdateTaskProcess(TaskTarget::RaceWon, "1");
        for (const char* value : c.values)
            TaskHelper::UpdateTaskProcess(c.type, value);
        TaskHelper::UpdateTaskProcess();
        EXPECT_EQ(TaskHelper::GetProcessValue(1), BigNum(c.progress)) << c.type;
        EXPECT_EQ(TaskHelper::IsTaskFinished(1), c.progress == 10) << c.type;
    }
}

TEST_F(Tasks, StatesAreReadAndNeverTakeProgressBack) {
    UseTask(TaskTarget::Videos, "3", 3);
    KeyValueUtils::SetInt("recordsk100", 1);
    PlayerDataHelper::AddVideoCount();
    EXPECT_EQ(TaskHelper::GetProcessValue(1), BigNum(2));

    ConfigurationManager& config = ConfigurationManager::I();
    const std::tuple<int, const char*, int> states[] = {{TaskTarget::FloorOpen, "2", 1},
                                                        {TaskTarget::FloorOpen, "3", 0},
                                                        {TaskTarget::Exhibits, "9", 1},
                                                        {TaskTarget::FloorStands, "2,9", 2},
                                                        {TaskTarget::FloorStandLevel, "2,9", 7}};
    for (const auto& [type, logicValue, progress] : states) {
        UseTask(type, logicValue, 9);
        config.webMuseumThingsInfos.infos = {{.unlock = true}, {}};
        config.webMuseumFloorInfos.infos = {
            config.CreateFloorData({.id = 2, .frameNumber = 2, .tableNumber = 2}, true)};
        *config.GetStand(2202) = {.id = 202, .level = 7, .unlock = true};
        TaskHelper::UpdateTaskProcess();
        config.webMuseumFloorInfos = {};
        TaskHelper::UpdateTaskProcess();
        EXPECT_EQ(TaskHelper::GetProcessValue(1), BigNum(progress)) << type;
    }
}

// Nothing can be done for the first time any more by whoever claims late, or goes on with a cloud save.
TEST_F(Tasks, WhoeverHasFinishedTheGameCanFinishEachTaskOfEachList) {
    constexpr int repeatable[] = {TaskTarget::RaceWon, TaskTarget::EndlessRecord, TaskTarget::CheckInTotal,
                                  TaskTarget::TargetFound};
    ConfigurationManager& config = ConfigurationManager::I();
    config.ReadConfig();
    const auto finish = [](auto& progress) {
        for (const auto& level : progress.infos) {
            level->unlockLevel = level->passLevel = true;
            level->starCount = 3;
        }
    };
    for (const char* name : {"01", "02", "03"})
        config.AddWebLevelInfo_LimitTimeForName(name);
    finish(config.levelInfos_decode);
    finish(config.levelInfos_findHide);
    finish(config.levelInfos_findObj);
    finish(config.levelInfos_different);
    finish(config.levelInfos_limitTime);
    for (MuseumThingsInfo& exhibit : config.webMuseumThingsInfos.infos)
        exhibit.unlock = true;
    config.webMuseumFloorInfos.infos.clear();
    for (int id = 1; id <= 10; ++id)
        config.webMuseumFloorInfos.infos.push_back(config.CreateFloorData({.id = id}, true));

    for (int round = 0; round < 4; ++round) {
        TaskHelper::UpdateTaskProcess();
        for (const TaskList& list : TaskHelper::GetCurrentViewTasks(mainTasks)) {
            for (const TaskConfig& task : list.TaskConfigs)
                if (std::ranges::count(repeatable, task.taskTargetType) == 0)
                    EXPECT_TRUE(TaskHelper::IsTaskFinished(task.taskId)) << task.taskId;
            Claim(list);
        }
    }
}

TEST_F(Tasks, ProgressIsAnnouncedAndFinishingRaisesTheDotOnce) {
    UseTask(TaskTarget::TargetFound, "4", 4);
    HeardEvents<TaskTipEvent> tips;
    HeardEvents<RedDotHelper::RedDotEvent> dots;
    for (const char* value : {"1", "0", "5", "1"})
        TaskHelper::UpdateTaskProcess(TaskTarget::TargetFound, value);

    ASSERT_EQ(tips.events.size(), 2u);
    EXPECT_EQ(tips.events[1].CurrentValue + '/' + tips.events[1].TargetValue, "4/4");
    EXPECT_FLOAT_EQ(tips.events[1].LastPercent, 0.25f);
    EXPECT_EQ(dots.events.size(), 1u);
    EXPECT_TRUE(TaskHelper::HasFinishAndUnacquireTask(mainTasks, TaskHelper::withoutAchievements));
    EXPECT_FALSE(TaskHelper::HasFinishAndUnacquireTask(mainTasks, TaskHelper::onlyAchievements));
    TaskHelper::SetTaskAcquired(1);
    EXPECT_FALSE(TaskHelper::HasFinishAndUnacquireTask(mainTasks));
}

TEST_F(Tasks, AClaimedListIsReplacedOnlyOutsideLevelsAndTheLastStays) {
    TaskHelper::SetCanEnterNextTaskGroup(false);
    Claim(FirstList());
    TaskHelper::UpdateTaskProcess(TaskTarget::DecodePassed);
    EXPECT_EQ(FirstList().TaskListID, 1);

    TaskHelper::SetCanEnterNextTaskGroup(true);
    EXPECT_EQ(TaskHelper::GetProcessValue(FirstList().TaskConfigs.at(0).taskId), BigNum());
    for (const int listID : {2, 3, 3}) {
        EXPECT_EQ(FirstList().TaskListID, listID);
        Claim(FirstList());
        Restart();
    }
}

TEST_F(Tasks, DailyProgressSurvivesTheFirstLookAndEndsWithTheDay) {
    constexpr int dailyFinds = 3012;
    for (int day = 0; day < 2; ++day) {
        TaskHelper::UpdateTaskProcess(TaskTarget::TargetFound, "4");
        EXPECT_TRUE(TaskHelper::CanShowDaliyTask(dailyFinds));
        EXPECT_EQ(TaskHelper::GetProcessValue(dailyFinds), BigNum(4));
        EXPECT_FALSE(TaskHelper::IsTaskAcquired(dailyFinds));

        TaskHelper::SetTaskAcquired(dailyFinds);
        TaskHelper::SaveDaliyTaskData(dailyFinds);
        EXPECT_FALSE(TaskHelper::CanShowDaliyTask(dailyFinds));
        Pass(15 * oneHour + day * oneDay);
    }
}

TEST_F(Tasks, EveryShippedTaskRewardsKnownProps) {
    for (const auto family : {mainTasks, TaskHelper::TaskType::Pet}) {
        EXPECT_FALSE(TaskTables::I().Groups(family).empty());
        for (const TaskTables::Group& group : TaskTables::I().Groups(family))
            for (const TaskList& list : group)
                for (const TaskConfig& task : list.TaskConfigs)
                    for (const auto& reward : task.taskReward)
                        EXPECT_TRUE(PropsHelper::GrantGift(std::stoi(reward.at(0)), std::stoi(reward.at(1))))
                            << task.taskId;
    }
}

} // namespace
} // namespace vistrel
