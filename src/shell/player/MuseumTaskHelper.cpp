#include "shell/player/MuseumTaskHelper.h"

#include "core/base/ABTests.h"
#include "core/base/Search.h"
#include "core/config/LevelStore.h"
#include "core/config/MuseumStore.h"
#include "core/reports/PlReportHelper.h"
#include "shell/player/Avatar2Helper.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

using Task = MuseumTaskConfig;

struct TaskKind {
    std::string_view type;
    const char* textKey;
    std::optional<WindowID> window; // where it is done, if not on a floor
};

constexpr TaskKind kinds[] = {
    {Task::unlockTable, "TaskDes_01", {}},
    {Task::tableLevel, "TaskDes_02", {}},
    {Task::unlockFloor, "TaskDes_03", {}},
    {Task::avatarRecruit, "TaskDes_04", WindowID::WindowID_Avatar2Window},
    {Task::gashapon, "TaskDes_05", WindowID::WindowID_PetGashaponWindow},
    {Task::strokeCat, "TaskDes_06", WindowID::WindowID_Pet2Window},
};

struct Page : Single<Page> {
    IMuseumTaskPage* Get() const { return owner.IsAlive() ? page : nullptr; }

    IMuseumTaskPage* page = nullptr;
    Owner owner = Owner::None();
};

struct Income : Single<Income> {
    std::function<BigNum(int seconds)> of = [](int) { return BigNum(); };
};

const TaskKind* KindOf(const Task& task) {
    const std::span<const TaskKind> all = kinds;
    return FindRow(all, &TaskKind::type, task.taskType);
}

MuseumTaskCondition ConditionOf(const Task& task) {
    return task.typeValue.empty() ? MuseumTaskCondition{.value = 1} : task.typeValue.front();
}

int FloorOf(const Task& task) {
    const int target = ConditionOf(task).type;
    return task.taskType == Task::unlockFloor ? target : StandID::FloorOf(target);
}

// The player counts a floor's tables from 1, and goes on with its frames.
int StandNumber(int standKey) {
    const int id = StandID::IdOf(standKey);
    if (id < StandID::firstFrame)
        return id - StandID::firstTable + 1;
    const WebMuseumConfig* floor = MuseumStore::I().GetWebMuseumConfig(StandID::FloorOf(standKey));
    return (floor ? floor->tableNumber : 0) + id - StandID::firstFrame + 1;
}

int ProgressOf(const Task& task) {
    const int target = ConditionOf(task).type;
    if (task.taskType == Task::unlockFloor)
        return MuseumStore::I().IsFloorUnlocked(target);
    if (task.taskType == Task::unlockTable || task.taskType == Task::tableLevel) {
        const TableInfo* stand = MuseumStore::I().GetStand(target);
        return !stand || !stand->unlock ? 0 : task.taskType == Task::tableLevel ? stand->level : 1;
    }
    // Then there is nobody left to hire.
    if (task.taskType == Task::avatarRecruit && ABTest_022::ContainNewAvatar() && Avatar2Helper::IsAllAvatarUnlocked())
        return 1;
    const MuseumTaskSaveData* saved = MuseumStore::I().GetMuseumTaskInfoByID(task.id);
    return saved && saved->canComplete;
}

int OpenLevelOfMission(int number) {
    if constexpr (ABTest_019::ContainDecodeLevelUnlockByMuseumTask())
        for (const NormalLevelConfig& level : AllLevels(LevelStore::I().decodeConfig))
            if (ABTest_019::GetMissionIndexByLevelID(level.levelID) == number) {
                LevelStore::I().UnlockLevel_Decode(level.assetName, true);
                return level.levelID;
            }
    return -1;
}

} // namespace

MuseumTaskContext MuseumTaskHelper::GetCurrentTaskState() {
    const std::vector<Task>& chain = MuseumStore::I().museumTaskConfig;
    if (chain.empty())
        return {.finished = true};
    const int reached = MuseumStore::I().museumTaskSaveInfo.currentIndex;
    const int index = std::clamp<int>(reached, 0, chain.size() - 1);
    const Task& task = chain[index];
    const bool isOver = reached > index;
    const int goal = ConditionOf(task).value;
    const int progress = isOver ? goal : std::min(ProgressOf(task), goal);
    return {.missionIndex = index,
            .canComplete = progress == goal,
            .currentValue = progress,
            .taskValue = goal,
            .finished = isOver,
            .config = task};
}

bool MuseumTaskHelper::CompleteNewTask(std::string_view type) {
    const MuseumTaskContext current = GetCurrentTaskState();
    MuseumTaskSaveData* saved = MuseumStore::I().GetMuseumTaskInfoByID(current.config.id);
    if (!saved || current.finished || current.config.taskType != type)
        return false;
    saved->canComplete = true;
    MuseumStore::I().WriteMuseumTaskSaveInfo();
    return true;
}

int MuseumTaskHelper::CompleteCurrentTask() {
    const MuseumTaskContext current = GetCurrentTaskState();
    MuseumTaskSaveData* saved = MuseumStore::I().GetMuseumTaskInfoByID(current.config.id);
    if (!saved || current.finished || !current.canComplete)
        return -1;
    saved->finished = true;
    MuseumStore::I().museumTaskSaveInfo.currentIndex = current.missionIndex + 1;
    MuseumStore::I().WriteMuseumTaskSaveInfo();
    PlayerDataHelper::AddRecord(PlayerRecord::MuseumTask);
    PlReportHelper::MuseumReport("art_mission", Concat(current.config.id));
    return OpenLevelOfMission(current.missionIndex + 1);
}

void MuseumTaskHelper::ChangeCurrentTask(int index) {
    MuseumTaskSaveInfo& save = MuseumStore::I().museumTaskSaveInfo;
    for (MuseumTaskSaveData& saved : save.infos)
        saved = {.id = saved.id};
    // By the table's order: the save may also hold the tasks of the other chain.
    const std::vector<Task>& chain = MuseumStore::I().museumTaskConfig;
    for (int i = 0; i < std::min<int>(index, chain.size()); ++i)
        if (MuseumTaskSaveData* saved = MuseumStore::I().GetMuseumTaskInfoByID(chain[i].id))
            saved->finished = true;
    save.currentIndex = index;
    MuseumStore::I().WriteMuseumTaskSaveInfo();
}

std::string MuseumTaskHelper::GetMisstionText(const Task& config) {
    const TaskKind* kind = KindOf(config);
    const MuseumTaskCondition condition = ConditionOf(config);
    return kind ? GameUtility::GetFormattedText(kind->textKey, FloorOf(config), StandNumber(condition.type),
                                                condition.value)
                : "";
}

void MuseumTaskHelper::SetIncome(std::function<BigNum(int seconds)> income) {
    Income::I().of = std::move(income);
}

BigNum MuseumTaskHelper::IncomeOf(int seconds) {
    return Income::I().of(seconds);
}

void MuseumTaskHelper::SetPage(Owner owner, IMuseumTaskPage& page) {
    Page::I().page = &page;
    Page::I().owner = std::move(owner);
}

void MuseumTaskHelper::CheckMuseumTask(bool showTip) {
    if (IMuseumTaskPage* page = Page::I().Get())
        page->CheckTask(showTip);
}

void MuseumTaskHelper::MoveToTaskTarget(const Task& config) {
    IMuseumTaskPage* page = Page::I().Get();
    const TaskKind* kind = KindOf(config);
    if (!page || !kind)
        return;
    if (kind->window)
        return UICenterMasterManager::I().ShowWindow(*kind->window);
    page->MoveToTargetSite(FloorOf(config));
    if (config.taskType != Task::unlockFloor)
        page->ClickTargetTableBtn(ConditionOf(config).type);
}

} // namespace vistrel
