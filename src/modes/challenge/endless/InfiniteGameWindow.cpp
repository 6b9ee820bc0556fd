#include "modes/challenge/endless/InfiniteGameWindow.h"

#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/EndlessTables.h"
#include "core/content/ImageHeader.h"
#include "core/content/ResourcesUtils.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Random.h"
#include "engine/motion/Background.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "modes/challenge/endless/EndlessContexts.h"
#include "modes/challenge/endless/SpawnItem.h"
#include "modes/challenge/ranking/PVPDataHelper.h"
#include "modes/challenge/ranking/RankHelper.h"
#include "modes/level/views/Celebration.h"
#include "modes/level/views/FailTip.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/TaskHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::challenge {
namespace {

constexpr int gameTotalTime = 120;
constexpr int taskAddtionTime = 5;
constexpr int revivalSeconds = GameCenterController::timerAddtionTime;
constexpr float missSeconds = 10;
constexpr int refreshListInterval = 3;
constexpr float windowDelay = 0.6f;

constexpr int tutorialFlag = 2;
constexpr int tutorialTag = 51;
constexpr std::string_view tutorialPictures[] = {"yumao", "ya"};

constexpr StartTipsWindow::Timing levelTip{.needCountDown = true};
constexpr StartTipsWindow::Timing groupTip{.startTime = 0.2f, .delaytime = 0.3f};

} // namespace

InfiniteGameWindow::InfiniteGameWindow() : ClockGameWindow(gameTotalTime, GameCenterController::timerAddtionTime) {}

void InfiniteGameWindow::InitWindowOnAwake() {
    ClockGameWindow::InitWindowOnAwake();
    m_Scroll = Field<ScrollView>("MainContainer");
    m_StartTips = Field<StartTipsWindow>("StartTips");
    m_LevelText = Field<Label>("levelNumber");
    m_ScoreText = Field<Label>("scoreText");
    m_RemainText = Field<Label>("remainSize");
    slots[0].text = Field<Label>("type_1");
    slots[1].text = Field<Label>("type_2");
    m_Scroll->onMoved.Add(this, [this] {
        if (m_Scroll->Content().Position().x != keptX)
            KeepMiddle();
    });
    m_Scroll->onDragBegin.Add(this, [this] { std::ranges::for_each(spawnItems, &SpawnItem::StartShake); });
    m_Scroll->onDragEnd.Add(this, [this] { std::ranges::for_each(spawnItems, &SpawnItem::StopShake); });
}

std::string InfiniteGameWindow::TimeText(int seconds) const {
    return Format("0{0}\"{1:d2}\"", seconds / 60, seconds % 60);
}

void InfiniteGameWindow::RefreshText() {
    SetScoreText(currentScore);
    ShowTasks();
}

// Opening

void InfiniteGameWindow::ShowWindow(const WindowContext& context) {
    ClockGameWindow::ShowWindow(context);
    Initialize();
    hastutorial = SystemDefine::HasTutorial(tutorialFlag);
    if (hastutorial)
        GameCenterController::I().CanPopWindowTwo.Hold(play.get());
    SendGameState(GameState::Started, 0);

    const ABAssetPtr ab = ResourcesUtils::GetABAsset(EndlessTables::pictures, ResourcesUtils::GroupType_Common);
    loader.Start({.bundle = ab,
                  .area = area_id,
                  .tipIndex = 2,
                  .onLoaded = [this] { OnLoaded(); },
                  .leave = [] { GameCenterController::I().ReturnToMenuWindow(); },
                  .mayGiveUp = false});
    Routines::I().Start(play.get(), StartLoadImage(ab));
}

void InfiniteGameWindow::Initialize() {
    ClockGameWindow::Initialize();
    duration = currentLevelIndex = currentListCount = currentScore = 0;
    bestBefore = PVPDataHelper::GetChallengeScore(false);
    groupIndex = 1;
    refreshKeyCache.clear();
    for (Slot& slot : slots)
        slot.task = {};
    std::ranges::for_each(spawnItems, &SpawnItem::Initialize);
    m_StartTips->Hide();
    m_Scroll->StopMovement();
    m_Scroll->Content().SetX(0);
    KeepMiddle();
    SetScoreText(0);
    SetSpriteRefreshConfig();
    RefreshLevelData();
}

Routine InfiniteGameWindow::StartLoadImage(ABAssetPtr ab) {
    co_await WaitUntil([&ab] { return ab->LoadCompelte(); });
    std::vector<SpritePtr> decoded;
    if (const BundlePtr bundle = ab->Asset()) {
        std::vector<std::pair<std::string, Background<std::optional<Pixels>>>> decodings;
        for (const SpawnItemConfig& thing : EndlessTables::I().spawnItemCfg_infinite)
            if (const Bundle::Entry* entry = bundle->Find(thing.itemname, Bundle::Kind::Sprite))
                decodings.emplace_back(entry->name,
                                       Background([bundle, entry] { return Pixels::Decode(entry->bytes); }));
        for (const auto& [name, decoding] : decodings) {
            co_await decoding;
            if (SpritePtr sprite = ImageHeader::Parser2Sprite(std::move(decoding.Result()), name))
                decoded.push_back(std::move(sprite));
        }
    }
    pictures = std::move(decoded);
    loader.Deliver([this] { return BuildFirstBoard(); });
}

bool InfiniteGameWindow::BuildFirstBoard() {
    PackBoard(true);
    if (std::ranges::none_of(spawnItems, &SpawnItem::IsValid))
        return false;
    SendAdjust(Loaded, 0);
    RefreshTaskShowing();
    RefreshSingleItemScore();
    return true;
}

// The first board is looser than the later ones.
void InfiniteGameWindow::PackBoard(bool isFirst) {
    Node& board = m_Scroll->Content();
    RectangleArrangeNew::Settings settings{.regionSize = {board.Size().x, std::floor(board.Size().y)},
                                           .refreshCount = refreshConfig.includeSourceCount,
                                           .intervalPixel = isFirst ? 70 : 25,
                                           .paddingPixel = 10,
                                           .rejectCount = 100,
                                           .mergedThreshold = 30};
    if (hastutorial)
        settings.tutorial = tutorialPictures;

    std::ranges::for_each(spawnItems, &SpawnItem::Initialize);
    for (size_t index = 0; const SpawnItemData& data : RectangleArrangeNew::Arrange(pictures, settings)) {
        if (index == spawnItems.size())
            spawnItems.push_back(Templates::I().Instantiate("UIPrefab/challenge/SpawnItem", board).Get<SpawnItem>());
        if (SpawnItem& item = *spawnItems[index++]; isFirst)
            item.SetSpriteClipInfo(data);
        else
            item.SetNewSpriteClipInfo(data, true);
    }
}

void InfiniteGameWindow::OnLoaded() {
    KeyValueUtils::SetFlag("infinite_enter_2"); // nothing in the game reads it
    for (int index = 0; SpawnItem * item : spawnItems)
        item->ScaleAnimation(0.2f + 0.002f * index++);
    const bool isGuided = SystemDefine::HasTutorial(tutorialFlag);
    EnterBars().OnComplete([this, isGuided] {
        SetPhase(Phase::Waiting);
        if (isGuided)
            StartGuide();
    });
    if (!isGuided)
        ShowStartTip(levelTip);
}

// The guide

void InfiniteGameWindow::StartGuide() {
    constexpr int guideId = 5;
    SystemDefine::WriteTutorial(tutorialFlag);
    const Action startPlay = WhileAlive(play.get(), [this] {
        // The guide's last find may have brought the next task, or ended the level.
        if (!m_StartTips->IsUp() && CurrentPhase() == Phase::Waiting)
            SetPhase(Phase::Playing);
    });
    GameCenterController& hub = GameCenterController::I();
    hub.GetTutorialWindow().ShowWindow({.index = guideId, .onComplete = startPlay});
    hub.CanPopWindowTwo.Release(play.get());
}

Node& InfiniteGameWindow::Tutor_GetTargetTypePos() {
    return slots[0].text->GetNode();
}

Node& InfiniteGameWindow::Tutor_GetRemainSizeTextPos() {
    return m_RemainText->GetNode();
}

Node& InfiniteGameWindow::Tutor_GetTimerPos() {
    return *m_TimeText->GetNode().Parent(); // with its frame
}

void InfiniteGameWindow::MarkItem(int index) {
    if (index >= 0 && index < std::ssize(spawnItems) && spawnItems[index]->IsValid())
        MarkItem(*spawnItems[index]);
}

// The magnifier

ItemBase* InfiniteGameWindow::FindOneItem() {
    const GameTask& task = slots[slots[0].task.Finished() ? 1 : 0].task;
    const auto found = std::ranges::find_if(spawnItems, [&](const SpawnItem* item) { return item->HasTag(task.key); });
    if (task.Finished() || found == spawnItems.end())
        return nullptr;
    boosters.currentTagetID = (*found)->Placement().sprite->name;
    return *found;
}

void InfiniteGameWindow::MarkItem(ItemBase& item) {
    boosters.targetGlassItem = item;
    item.GetNode().MoveToFront();
    m_Scroll->StopMovement();
    m_Scroll->horizontal = false;
    MoveSpawnItemToCenter(item.GetNode(), [this] { ShowSpotlight(1); });
}

void InfiniteGameWindow::MoveSpawnItemToCenter(const Node& item, Action onComplete) {
    constexpr float edgeClearance = 100;
    constexpr float moveSeconds = 0.2f;
    Node& board = m_Scroll->Content();
    const float middle = board.Position().x + item.Position().x;
    const float left = middle - item.Size().x / 2;
    const float beyondRight = middle + item.Size().x / 2 - m_Scroll->Viewport().Size().x;
    if (left >= 0 && beyondRight <= 0)
        return onComplete();
    const float way = left < 0 ? edgeClearance - left : -beyondRight - edgeClearance;
    tween::MoveX(board, m_Scroll->Clamped(board.Position() + Vec2{way, 0}).x, moveSeconds)
        .EndsWith(play.get())
        .OnComplete(std::move(onComplete));
}

void InfiniteGameWindow::CloseGlassToolView() {
    ClockGameWindow::CloseGlassToolView();
    m_Scroll->horizontal = true;
}

void InfiniteGameWindow::KeepMiddle() {
    keptMiddle = m_Scroll->Viewport().Size().x / 2 - m_Scroll->Content().Position().x;
}

// What was in the middle stays there, as far as the board allows, and what is marked in view: then nothing scrolls.
void InfiniteGameWindow::Adapt() {
    m_Scroll->StopMovement();
    keptX = m_Scroll->Clamped({m_Scroll->Viewport().Size().x / 2 - keptMiddle, 0}).x;
    m_Scroll->Content().SetX(keptX);
    if (const ItemBase* marked = boosters.targetGlassItem.Get())
        MoveSpawnItemToCenter(marked->GetNode(), [] {});
}

// Taps

void InfiniteGameWindow::OnClick(const PointerEvent& event) {
    SpawnItem* item = event.pressed ? event.pressed->Get<SpawnItem>() : nullptr;
    // Whoever has had the guide in this visit may also find what is still being announced.
    const bool counts = IsInGame() || (onTutorial && CurrentPhase() == Phase::Waiting);
    if (counts && item && item->IsValid())
        CheckClickHandle(*item, event.screenPixel);
}

void InfiniteGameWindow::CheckClickHandle(SpawnItem& item, Vec2 screenPixel) {
    CheckCloseGlassToolView(item);
    if (CountForTasks(item)) {
        // A mark that is still on its way would point at something that no task wants any more.
        CloseGlassToolView();
        Celebration::Found({item.GetCenterWorldPosition()});
        GenerateNewSpawnItem(item);
        if (RefreshTaskShowing())
            ShowStartTip(groupTip);
    } else {
        SoundMiss();
        GameCenterController::I().ShowFailTip(screenPixel, &GetNode());
        TakeTime(missSeconds);
    }
    if (taskRemainSize <= 0 && OpenTaskCount() == 0)
        ShowLevelIntervalWindow();
}

bool InfiniteGameWindow::IsWanted(const SpawnItem& item) const {
    return std::ranges::any_of(slots,
                               [&](const Slot& slot) { return !slot.task.Finished() && item.HasTag(slot.task.key); });
}

bool InfiniteGameWindow::CountForTasks(const SpawnItem& item) {
    const bool isWanted = IsWanted(item);
    for (Slot& slot : slots) {
        if (slot.task.Finished() || !item.HasTag(slot.task.key))
            continue;
        AddScore(slot.itemScore);
        if (--slot.task.count > 0)
            continue;
        TaskHelper::UpdateTaskProcess(TaskTarget::TargetFound);
        AddTime2Timer(taskAddtionTime);
        SendAdjust_FoundItem(groupIndex++);
    }
    return isWanted;
}

void InfiniteGameWindow::GenerateNewSpawnItem(SpawnItem& item) {
    if (const auto replacement = RectangleArrangeNew::GenerateNewSpawnItemData(pictures, item.Placement()))
        item.SetNewSpriteClipInfo(*replacement, false);
    else
        item.Hide();
}

// Tasks

// No task asks for more than the board holds, and no tag comes again before all others have had their turn.
GameTask InfiniteGameWindow::GenerateTask() {
    std::map<int, int> tagsDic;
    for (const SpawnItem* item : spawnItems)
        for (const int tag : item->Tags())
            if (tag >= 1)
                ++tagsDic[tag];
    if (refreshKeyCache.size() >= tagsDic.size())
        refreshKeyCache.clear();

    std::vector<int> keys;
    for (const auto& [tag, count] : tagsDic)
        if (std::ranges::count(refreshKeyCache, tag) == 0)
            keys.push_back(tag);
    if (keys.empty()) {
        Debuger::Log("字典库中的任务总数为0");
        Debuger::Log("库中无任务");
        return {};
    }
    int key = keys[Random::Range(0, static_cast<int>(keys.size()))];
    if (std::exchange(hastutorial, false) && tagsDic.contains(tutorialTag))
        key = tutorialTag;
    refreshKeyCache.push_back(key);
    return {key, std::min(tagsDic[key], refreshConfig.maxRefreshCount)};
}

bool InfiniteGameWindow::RefreshTaskShowing() {
    const bool isGroupDue = OpenTaskCount() == 0 && currentGrounpIndex < maxGroupCount;
    if (isGroupDue) {
        for (int place = 0; Slot & slot : slots) {
            const bool isFilled = taskRemainSize >= 1 && place++ < refreshConfig.onceRefreshCount;
            slot.task = isFilled ? GenerateTask() : GameTask();
            taskRemainSize -= isFilled;
        }
        ++currentGrounpIndex;
    }
    ShowTasks();
    return isGroupDue;
}

void InfiniteGameWindow::ShowTasks() {
    for (const Slot& slot : slots) {
        slot.text->SetText(slot.task.GetTaskCountStr());
        slot.text->GetNode().Parent()->SetActive(!slot.task.Finished());
    }
    m_RemainText->SetText(Concat(taskRemainSize + OpenTaskCount()));
}

int InfiniteGameWindow::OpenTaskCount() const {
    return static_cast<int>(std::ranges::count_if(slots, [](const Slot& slot) { return !slot.task.Finished(); }));
}

// A level's first group sets what a thing is worth in all its groups.
void InfiniteGameWindow::RefreshSingleItemScore() {
    for (Slot& slot : slots)
        slot.itemScore = refreshConfig.taskScore / std::max(1, slot.task.count);
}

void InfiniteGameWindow::AddScore(int addition) {
    constexpr float countSeconds = 0.3f;
    const int before = std::exchange(currentScore, PVPDataHelper::CappedSum(currentScore, addition));
    scoreCounting.Kill();
    scoreCounting = tween::Value(play.get(), before, currentScore, countSeconds,
                                 [this](float score) { SetScoreText(static_cast<int>(score)); });
}

void InfiniteGameWindow::SetScoreText(int score) {
    m_ScoreText->SetText(Concat(GameUtility::GetText("Score"), ":", score));
}

void InfiniteGameWindow::ShowStartTip(StartTipsWindow::Timing timing) {
    // The first tip appears while the bars are still sliding in.
    if (CurrentPhase() != Phase::Opening)
        SetPhase(Phase::Waiting);
    m_StartTips->Show(Format("{0}-{1}", maxGroupCount, currentGrounpIndex), slots[0].task, slots[1].task, timing,
                      [this] { SetPhase(Phase::Playing); });
    PlReportHelper::PublicContentReport(area_id, Format("{0}-{1}", currentLevelIndex + 1, currentGrounpIndex),
                                        currentLevelIndex + 1);
}

// Levels

// The last level of the table repeats.
void InfiniteGameWindow::SetSpriteRefreshConfig() {
    const auto& levels = EndlessTables::I().infiniteSpriteRefreshConfigs;
    if (currentLevelIndex < std::ssize(levels)) {
        refreshConfig = levels[currentLevelIndex];
        currentRankIndex = static_cast<float>(refreshConfig.rankIndex) + Random::Range(1, 10) * 0.1f;
    } else {
        currentRankIndex += Random::Range(5, 10) * 0.1f;
    }
}

void InfiniteGameWindow::RefreshLevelData() {
    const int atOnce = std::clamp<int>(refreshConfig.onceRefreshCount, 1, slots.size());
    taskRemainSize = refreshConfig.taskTotalCount;
    maxGroupCount = (taskRemainSize + atOnce - 1) / atOnce;
    currentGrounpIndex = 0;
    m_LevelText->SetText(Concat(currentLevelIndex + 1));
}

void InfiniteGameWindow::ShowLevelIntervalWindow() {
    SetPhase(Phase::Over);
    m_StartTips->Hide();
    const int bonusTime = refreshConfig.bonusTime;
    ++currentLevelIndex;
    SetSpriteRefreshConfig();
    const LevelIntervalContextData interval{
        .closeCallback = WhileAlive(play.get(), [this, bonusTime] { StartNextLevel(bonusTime); }),
        .nextCount = refreshConfig.taskTotalCount,
        .bonusTime = bonusTime,
        .score = currentScore};
    UICenterMasterManager::I().ShowWindowDelay(windowDelay, WindowID_FifthLevelInterval, {interval}, play.get());
}

void InfiniteGameWindow::StartNextLevel(int bonusTime) {
    AddTime2Timer(bonusTime);
    if (++currentListCount < refreshListInterval)
        return RefreshLevel();
    currentListCount = 0;
    PackBoard(false);
    tween::Delay(play.get(), 1, [this] { RefreshLevel(); });
}

void InfiniteGameWindow::RefreshLevel() {
    RefreshLevelData();
    RefreshTaskShowing();
    RefreshSingleItemScore();
    ShowStartTip(levelTip);
}

// Ending

void InfiniteGameWindow::LeaveOn() {
    ClosePauseWindow();
    TakeTime(gameTotalTime);
    ShowGameOverWindow(true);
}

void InfiniteGameWindow::ShowGameOverWindow(bool initiative) {
    constexpr float highestRank = 99.9f; // nobody is better than all players
    SetPhase(Phase::Over);
    m_StartTips->Hide();
    HoldTasks(false);
    RankHelper::I().Check_OpenGame(); // a run counts for the week in which it ends
    PVPDataHelper::SetChallengeScore(currentScore, false);

    const Action goOn = WhileAlive(play.get(), [this] {
        AddTime2Timer(revivalSeconds);
        SetPhase(Phase::Playing);
    });
    const Action giveUp = WhileAlive(play.get(), [this, initiative] {
        SendAdjust(initiative ? Left : 0, currentLevelIndex);
        PlReportHelper::LevelCompleteReport(PlReportHelper::Normal, duration, currentLevelIndex + 1);
        GameCenterController::I().ReturnToMenuWindow();
    });
    const FifthGameOverContextData outcome{
        .currentScore = currentScore,
        .historyScore = bestBefore,
        .rankIndex = currentScore < 1 ? 0 : std::min(currentRankIndex, highestRank),
        .callback = {.callback_1 = goOn, .callback_2 = giveUp, .closeCallback = giveUp}};
    UICenterMasterManager::I().ShowWindowDelay(windowDelay, WindowID_FifthGameOver, {outcome}, play.get());
}

} // namespace vistrel::challenge

template vistrel::WindowClass vistrel::ClassOf<vistrel::challenge::InfiniteGameWindow>();
