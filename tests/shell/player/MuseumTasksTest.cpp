#include "core/config/StoreTest.h"
#include "shell/player/Avatar2Helper.h"
#include "shell/player/MuseumTaskHelper.h"
#include "shell/player/PlayerDataHelper.h"

namespace vistrel {
namespace {

class MuseumTasks : public StoreTest {
public:
    MuseumTasks() {
        tables["Json/MuseumTaskDataConfig"] = R"([
            {"id": 1, "taskType": "unlockFloor", "typeValue": [{"type": 1, "value": 1}]},
            {"id": 2, "taskType": "unlockTable", "typeValue": [{"type": 1201, "value": 1}]},
            {"id": 3, "taskType": "tableLevel", "typeValue": [{"type": 1101, "value": 5}]},
            {"id": 4, "taskType": "avatarRecruit", "typeValue": [{"type": 0, "value": 1}]}])";
        Boot();
    }

    static std::string State() {
        const MuseumTaskContext state = MuseumTaskHelper::GetCurrentTaskState();
        return Concat(state.missionIndex, ": ", state.currentValue, '/', state.taskValue,
                      state.canComplete ? " done" : "", state.finished ? " over" : "");
    }

    static std::string Complete() {
        MuseumTaskHelper::CompleteCurrentTask();
        return State();
    }
};

TEST_F(MuseumTasks, TheChainMovesOnOnlyWhenItsTaskIsDone) {
    EXPECT_FALSE(MuseumTaskHelper::CompleteNewTask("avatarRecruit"));
    EXPECT_EQ(Complete(), "0: 0/1");
    OpenFloor(1);
    Config().GetStand(1201)->unlock = true;
    EXPECT_EQ(Complete(), "1: 1/1 done");
    EXPECT_EQ(Complete(), "2: 1/5");
    Config().GetStand(1101)->level = 8;
    EXPECT_EQ(State(), "2: 5/5 done");
    EXPECT_EQ(Complete(), "3: 0/1");
    EXPECT_TRUE(MuseumTaskHelper::CompleteNewTask("avatarRecruit"));
    Boot();
    EXPECT_EQ(Complete(), "3: 1/1 done over");
    EXPECT_EQ(Complete(), "3: 1/1 done over");
    EXPECT_EQ(PlayerDataHelper::GetRecord(PlayerRecord::MuseumTask), 4);

    MuseumTaskHelper::ChangeCurrentTask(3);
    Boot();
    EXPECT_EQ(State(), "3: 0/1");
    EXPECT_TRUE(Config().GetMuseumTaskInfoByID(3)->finished);
    EXPECT_FALSE(Config().GetMuseumTaskInfoByID(4)->finished);
}

TEST_F(MuseumTasks, NobodyHasToBeHiredOnceAllHaveStayed) {
    UseMuseumOption("C");
    Boot();
    MuseumTaskHelper::ChangeCurrentTask(3);
    EXPECT_EQ(State(), "3: 0/1");
    for (const Avatar2Config& member : Config().avatar2Configs)
        Avatar2Helper::SetAvatarState(member.id, Avatar2Helper::State::Permanent);
    EXPECT_EQ(State(), "3: 1/1 done");
}

TEST_F(MuseumTasks, EachTellsAndShowsWhereItIsDone) {
    struct Page : Object, IMuseumTaskPage {
        void CheckTask(bool) override { calls += "check "; }
        void MoveToTargetSite(int floorID) override { calls += Concat("floor ", floorID, ' '); }
        void ClickTargetTableBtn(int standKey) override { calls += Concat("stand ", standKey, ' '); }
        std::string calls;
    };
    const std::vector<MuseumTaskConfig>& chain = Config().museumTaskConfig;
    EXPECT_EQ(MuseumTaskHelper::GetMisstionText(chain[0]), "Open floor 1");
    EXPECT_EQ(MuseumTaskHelper::GetMisstionText(chain[1]), "Open stand 4 on floor 1");
    EXPECT_EQ(MuseumTaskHelper::GetMisstionText(chain[2]), "Raise stand 1 on floor 1 to level 5");

    auto page = std::make_unique<Page>();
    MuseumTaskHelper::SetPage(*page, *page);
    MuseumTaskHelper::CheckMuseumTask();
    MuseumTaskHelper::MoveToTaskTarget(chain[0]);
    MuseumTaskHelper::MoveToTaskTarget(chain[1]);
    EXPECT_EQ(page->calls, "check floor 1 floor 1 stand 1201 ");
    page.reset();
    MuseumTaskHelper::MoveToTaskTarget(chain[3]);
}

} // namespace
} // namespace vistrel
