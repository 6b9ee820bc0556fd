#include "shell/shop/tasks/TaskItem.h"

#include "core/config/LevelStore.h"
#include "core/config/PlayerStore.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/WindowRoles.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/shop/PropViews.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

constexpr float FillMaxLength = 728;
constexpr int dailyChapter = 3;

enum SkipPanel { ToDecode = 1, ToMuseum = 2, ToShop = 9, ToCheckIn = 10, ToLimitTime = 11 };

// The places that need no more than a panel of the menu.
struct MenuPlace {
    int type;
    int panel;
};
constexpr MenuPlace menuPlaces[] = {{ToMuseum, PanelID::Museum}, {4, PanelID::FindHide},  {5, PanelID::Different},
                                    {6, PanelID::FindObj},       {7, PanelID::Challenge}, {8, PanelID::Challenge}};

struct Reward {
    AcquirePropInfo Info() const {
        return {.id = prop->id, .isBigNum = prop->isHugeNumber, .num = count, .bigNum = amount};
    }

    size_t slot;
    const PropConfig* prop;
    BigNum amount;
    int count; // the amount of a prop that is no huge number
};

// An entry that is faulty is logged and left out, so that it cannot break a claim half-way.
std::vector<Reward> RewardsOf(const TaskConfig& task) {
    std::vector<Reward> rewards;
    for (size_t slot = 0; slot < task.taskReward.size(); ++slot) {
        const std::vector<std::string>& entry = task.taskReward[slot];
        const int propID = entry.empty() ? 0 : ParseInt(entry[0]).value_or(0);
        if (propID == 0)
            continue;
        const PropConfig* prop = PropsHelper::GetPropConfig(propID);
        const std::string amount = entry.size() > 1 ? entry[1] : "";
        const bool isNumber = !amount.empty() && amount.find_first_not_of("0123456789") == amount.npos;
        if (prop && isNumber && (prop->isHugeNumber || ParseInt(amount)))
            rewards.push_back({slot, prop, BigNum(amount), ParseInt(amount).value_or(0)});
        else
            Log::Error("Task ", task.taskId, " has a faulty reward: ", Join(entry, ", "));
    }
    return rewards;
}

std::string DecodeLevelName(const NormalLevelConfig* level) {
    return level ? GameUtility::GetText(level->levelName) : "";
}

std::string DecodeLevelName(const std::string& levelID) {
    return DecodeLevelName(LevelStore::I().GetWebAssetConfig_Decode(ParseInt(levelID).value_or(0)));
}

std::string ChapterText(const std::string& number) {
    const int chapter = ParseInt(number).value_or(0);
    return chapter == dailyChapter ? GameUtility::GetText("Dailyupdate")
                                   : GameUtility::GetFormattedText("Chapter", chapter);
}

void ShowInMenu(int type) {
    UICenterMasterManager& windows = UICenterMasterManager::I();
    auto* menu = windows.GetGameWindowScript<ITaskMenu>(WindowID_Menu);
    if (!menu)
        return;
    // A festival's level has led to the festival's page.
    if (!windows.HasWindowShown(WindowID_Menu))
        GameCenterController::I().ReturnToMenuWindow();
    if (type == ToDecode)
        menu->DecodeRectToFirstLevel();
    else if (type == ToLimitTime)
        menu->DecodeRectToFirstLimitTimeLevel();
    else
        menu->GotoTargetPanel(std::ranges::find(menuPlaces, type, &MenuPlace::type)->panel);
}

void ShowMuseumLock() {
    constexpr size_t openingLevel = 2;
    const std::vector<DecodeChapterConfig>& chapters = LevelStore::I().decodeConfig;
    const bool exists = !chapters.empty() && chapters[0].levels.size() > openingLevel;
    const std::string name = DecodeLevelName(exists ? &chapters[0].levels[openingLevel] : nullptr);
    GameUtility::ShowTip(GameUtility::GetFormattedText("Museum_tip_lockGuide", name));
}

} // namespace

// A reward slot

void RewardItem::Wake() {
    m_RewardIcon = Child<Image>("Icon");
    m_RewardQuantity = Child<Label>("Text");
    GetNode().Get<Button>()->onClick.Add(this, [this] { MMEventManager::TriggerEvent(RewardItemEvent{this}); });
}

void RewardItem::Show(const PropConfig& prop, std::string_view quantity) {
    SetNodeActive(true);
    _propConfig = &prop;
    m_RewardIcon->sprite = PropViews::Icon(prop.id);
    m_RewardQuantity->SetText(Concat("x", quantity));
}

std::string RewardItem::Explanation() const {
    if (_propConfig->propType == PropConfig::levelPieceType)
        return GameUtility::GetFormattedText("CollectPieces", DecodeLevelName(_propConfig->linkLevelId));
    const std::string name = GameUtility::GetText(_propConfig->nameTextId);
    return _propConfig->propType == PropConfig::badgeType ? Concat(name, " ", GameUtility::GetText("Badge")) : name;
}

Vec2 RewardItem::GetTopPosition() const {
    const Rect bounds = GetNode().WorldBounds();
    return {bounds.Center().x, bounds.max.y};
}

// A row

void TaskItem::Wake() {
    m_Background = Child<Image>("Background");
    m_QuestDescripts = Child<Label>("Description");
    m_ButtonBackground = Child<Image>("Button");
    m_ButtonRedDot = Child("Button/RedDot");
    m_ButtonDescripts = Child<Label>("Button/Text");
    m_ProcessFill = Child<Image>("Bar/Fill");
    m_ProcessText = Child<Label>("Bar/Text");
    m_RewardItems = GetNode().GetAll<RewardItem>();
    Child<Button>("Button")->onClick.Add(this, [this] { OnButtonClick(); });
}

void TaskItem::Init(const TaskConfig& config, int taskType, Vec2 anchoredPosition) {
    m_TaskConfig = config;
    m_TaskType = taskType;
    GetNode().name = Concat("Task_", config.taskId);
    GetNode().SetPosition(anchoredPosition);
    Refresh();
}

void TaskItem::Refresh() {
    std::ranges::for_each(m_RewardItems, &RewardItem::Hide);
    for (const Reward& reward : RewardsOf(m_TaskConfig))
        if (reward.slot < m_RewardItems.size())
            m_RewardItems[reward.slot]->Show(*reward.prop, reward.amount.ToString());

    m_Finished = TaskHelper::IsTaskFinished(m_TaskConfig.taskId);
    m_Background->SetSprite(m_Finished ? "rewards/tasks/background_finish" : "rewards/tasks/background_unfinish");
    m_ButtonBackground->SetNodeActive(m_Finished || m_TaskConfig.skipPanel != 0);
    m_ButtonBackground->SetSprite(m_Finished ? "ui/button_small_green" : "ui/button_small_blue");
    m_ButtonRedDot->SetActive(m_Finished);
    m_ButtonDescripts->SetText(GameUtility::GetText(m_Finished ? "Get" : "Goto"));
    m_QuestDescripts->SetText(FormatDescribe(m_TaskConfig.taskTargetType, m_TaskConfig.logicValue));

    const BigNum current = TaskHelper::GetProcessValue(m_TaskConfig.taskId);
    const BigNum target(m_TaskConfig.showValue);
    m_ProcessFill->fillAmount = PropViews::BarFill(current / target, FillMaxLength);
    m_ProcessText->SetText(Concat(current.ToString(), "/", target.ToString()));
}

std::string TaskItem::FormatDescribe(int taskTargetType, const std::string& logicValue) {
    const std::string format = GameUtility::GetText(Concat("TaskTargetType_", taskTargetType));
    if (logicValue.empty() || format.empty())
        return format;

    std::vector<std::string> parts = Split(logicValue, ',');
    switch (taskTargetType) {
    case TaskTarget::DecodeChapterStars:
    case TaskTarget::DecodeChapterNewGoal:
    case TaskTarget::DecodeChapterFind:
    case TaskTarget::FindHideOpened:
        parts[0] = ChapterText(parts[0]);
        break;
    case TaskTarget::DecodeLevel:
        parts = {parts[0], DecodeLevelName(parts[0])};
        break;
    }
    try {
        return FormatList(format, std::vector<TextArgument>(parts.begin(), parts.end()));
    } catch (const std::invalid_argument& failure) {
        Log::Error("A task of type ", taskTargetType, " cannot be described: ", failure.what());
        return format;
    }
}

void TaskItem::OnButtonClick() {
    if (!m_Finished)
        return GotoTargetPanel(m_TaskConfig.skipPanel);
    // A daily task may have begun anew since the row was filled.
    const int taskId = m_TaskConfig.taskId;
    const bool isOnView = m_TaskType != TaskList::dailyGroupType || TaskHelper::CanShowDaliyTask(taskId);
    if (isOnView && TaskHelper::IsTaskFinished(taskId) && !TaskHelper::IsTaskAcquired(taskId))
        Claim();
    // This raises the red dot, upon which the list is built again.
    TaskHelper::UpdateTaskProcess();
}

void TaskItem::Claim() const {
    const std::vector<Reward> rewards = RewardsOf(m_TaskConfig);
    TaskHelper::SetTaskAcquired(m_TaskConfig.taskId);
    if (m_TaskType == TaskList::dailyGroupType)
        TaskHelper::SaveDaliyTaskData(m_TaskConfig.taskId);

    std::vector<AcquirePropInfo> shown;
    IFragmentCounters* counters = GetNode().GetAbove<IFragmentCounters>();
    for (const Reward& reward : rewards) {
        PropsHelper::Grant({reward.Info()});
        if (!reward.prop->isPiece)
            shown.push_back(reward.Info());
        else if (counters && reward.slot < m_RewardItems.size())
            counters->AcquireFragment(reward.prop->id, reward.count,
                                      m_RewardItems[reward.slot]->GetNode().WorldPosition());
    }
    PropsHelper::ShowAcquirePropWindow(std::move(shown));
}

void TaskItem::GotoTargetPanel(int type) {
    UICenterMasterManager& windows = UICenterMasterManager::I();
    for (const WindowID id : {WindowID_Task, WindowID_PetTask})
        if (windows.HasWindowShown(id))
            windows.CloseWindow(id);

    if (type == ToShop)
        return GameCenterController::I().ShowShopWindow({});
    if (type == ToCheckIn)
        return windows.ShowWindow(WindowID_DailyBonus);
    if (type == ToMuseum && !PlayerStore::I().props.unlockMuseum)
        return ShowMuseumLock();

    if (type != ToDecode && type != ToLimitTime && !std::ranges::count(menuPlaces, type, &MenuPlace::type))
        return;
    if (windows.HasWindowShown(WindowID_GameSuccessB))
        windows.GetGameWindowScript<ILevelResult>(WindowID_GameSuccessB)->ReturnToMenu([type] { ShowInMenu(type); });
    else
        ShowInMenu(type);
}

// Spares: nothing in the game calls these.
void TaskItem::AcquireTaskFragment(std::vector<TaskFragment> fragments, Action onClose) {
    UICenterMasterManager::I().ShowWindow(
        WindowID_AcquireTaskFragment,
        AcquireTaskFragmentContextData{.TaskFragments = std::move(fragments), .OnCloseCallback = std::move(onClose)});
}

void TaskItem::AcquireLevelPiece(std::deque<PropConfig> pieces, Action onClose) {
    UICenterMasterManager::I().ShowWindow(
        WindowID_AcquireLevelPiece,
        AcquireLevelPieceContextData{.PropConfigs = std::move(pieces), .OnCloseCallback = std::move(onClose)});
}

} // namespace vistrel
