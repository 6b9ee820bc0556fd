// Opening a level, its outcome, and leaving.

#include "modes/puzzle/fixgame/UIFixGameWindow.h"

#include "core/audio/AudioManager.h"
#include "core/base/StringExtension.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/TextureManager.h"
#include "engine/base/Time.h"
#include "engine/ui/Label.h"
#include "modes/puzzle/fixgame/SceneMasks.h"
#include "modes/scenes/goals/GoalScene.h"
#include "shell/guides/EndGuide.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "shell/windows/widgets/ProcessOverlay.h"

namespace vistrel {
namespace {

constexpr int fixGameLoadTip = 4;
constexpr int outcomeCode = 81;
constexpr float ShowShakeInterval = 30;
constexpr std::string_view guidedLevel = "03";

} // namespace

UIFixGameWindow::UIFixGameWindow() : StarLevelWindow({}, fixGameLoadTip, LimitTimeAD::Magnifiers) {
    hasNativeAds = false;
}

WindowContext UIFixGameWindow::SampleContext() {
    return LevelContextData{.levelID = 1, .assetName = "03_carousel"};
}

std::string UIFixGameWindow::AdjustLevelContext() const {
    return Concat("fixgame-", m_LevelData ? m_LevelData->levelID : 0);
}

void UIFixGameWindow::InitWindowOnAwake() {
    StarLevelWindow::InitWindowOnAwake();
    scene = &Field("m_Layers")->Add<scenes::ClipScene>(scenes::dialects::fixGame, *this);
    m_ProcessOverlay = Field<ProcessOverlay>("processOverlay");
    m_TipsText = Field<Label>("m_TipsText");
    m_GlassBtn = Field("btn_glassTool");
    m_FeedBackBtn = Field("m_FeedBackBtn");
    m_TargetList = Field("m_TargetList");
    m_Marks = Field("m_Marks");
    borders = Field("borders");
    BindButton("btn_glassTool", [this] { GlassBtnOnClick(); });
    BindButton("m_FeedBackBtn", [this] { FeedBackBtnOnClick(); });
}

// Opening

void UIFixGameWindow::Initialize() {
    StarLevelWindow::Initialize();
    duration = 0; // play time is not resumed in this mode
    ShouShakeTimer = 0;
    canShowLimitAD = isPassTipDue = false;
    scene->ListenToHost();
}

void UIFixGameWindow::Adapt() {
    StarLevelWindow::Adapt();
    layersOriginScale = scenes::ScaleBetweenBars(bannerHeight);
    scene->GetNode().SetScale(layersOriginScale);
}

ABAssetPtr UIFixGameWindow::RequestLevel(Owner owner) {
    const std::vector<NormalLevelConfig>& table = ConfigurationManager::I().fixGameConfig;
    const std::string head = StringExtension::Head(AssetName());
    progress.emplace(AssetName());
    oldStarCount = progress->Info().starCount;
    isFirstLevel = !table.empty() && StringExtension::Head(table.front().assetName) == head;
    hastutorial = head == guidedLevel && SystemDefine::HasTutorial(firstLevelGuide);
    if (hastutorial)
        GameCenterController::I().CanPopWindowTwo.Hold(play.get());

    return TextureManager::I().GetLevelAsset_FixGame(
        owner, AssetName(), [this](const SpriteList& sprites, auto description, auto hints) {
            tipClause = hints;
            loader.Deliver([=, this] {
                return description && !sprites.empty() &&
                       BuildScene(*description, scenes::SceneArt(sprites, loader.LoadedBundle()));
            });
        });
}

bool UIFixGameWindow::BuildScene(const Json& description, scenes::SceneArt art) {
    // All of it is read before anything is made or forgotten, so a broken level leaves the saves alone.
    const std::optional<scenes::SceneLevel> level = scenes::ReadPlayableLevel(description, scene->dialect, AssetName());
    if (!level)
        return false;
    scenes::PrepareLevel(*m_LevelData, *progress, art);

    scene->contentRect = borders->WorldBounds();
    scene->BuildFromSave(*level, std::move(art), progress->ScenePath());
    AdaptContentSize(*scene, *level);
    RestoreGoals();

    starRule = progress->Rule();
    progress->Begin();
    landedCount = FoundCount();
    BeginProgress(landedCount);
    return true;
}

Routine UIFixGameWindow::EnterAnimation() {
    scene->GetNode().SetScale(enterZoom);
    co_await tween::Scale(scene->GetNode(), layersOriginScale, enterSeconds).EndsWith(play.get());

    GameCallBack();
    IsInGame = true;
    GameCenterController& hub = GameCenterController::I();
    if (std::exchange(hastutorial, false))
        hub.GetTutorialWindow().ShowWindow({.index = firstLevelGuide, .canDestroyTutorialWindow = true});
    hub.CanPopWindowTwo.Release(play.get());
    maskObj->SetActive(false);
}

// Playing

scenes::ZuTrigger* UIFixGameWindow::GetTriggerScriptByID(int id) const {
    return scene->GetTriggerScriptByID(id);
}

void UIFixGameWindow::Update() {
    BaseGameWindow::Update();
    if (IsInGame && (ShouShakeTimer += Time::Delta()) > ShowShakeInterval)
        GameCallBack();
}

// Scripts answer this by nudging a player who may be stuck.
void UIFixGameWindow::GameCallBack() {
    ShouShakeTimer = 0;
    for (scenes::ZuTrigger* clip : scene->Triggers())
        clip->GameCallBack();
}

void UIFixGameWindow::PlaySound(const std::string& name, bool loop) {
    if (loop)
        loopSoundList.push_back(ToLower(name));
    AudioManager::I().PlaySound(name, loop);
}

// Outcome

void UIFixGameWindow::NextButtonOnclick() {
    if (!progress->Info().passLevel)
        return ShowSkipLevelWindow([saved = *progress]() mutable { saved.Skip(); });
    // With the last star still on its way, the outcome is about to open by itself.
    if (FoundCount() < starRule.maxClipCount || landedCount == starRule.maxClipCount)
        ShowCompleteWindow(true);
}

void UIFixGameWindow::ShowCompleteWindow(bool immediate) {
    const int levelID = m_LevelData->levelID;
    showedCompletion = FoundCount() == starRule.maxClipCount;
    GameSuccessCallback actions = OutcomeActions();
    actions.level = Concat(GameType(), "_", m_LevelData->chapterID, "_", levelID);
    actions.nextLevelID = levelID + 1;
    ShowOutcome(
        {.oldStarCount = std::exchange(oldStarCount, currentStarCount),
         .callback = std::move(actions),
         .levelStr = Concat(outcomeCode, "-", levelID, "-", ConfigurationManager::I().GetMaxLevel_FixGame(false)),
         .itemNum = 0,
         .gameType = static_cast<int>(GameType()),
         .currentLevelID = levelID,
         .modeType = m_LevelData->modeType},
        immediate);
}

void UIFixGameWindow::RealEnterNextLevel() {
    const ConfigurationManager& config = ConfigurationManager::I();
    const NormalLevelConfig* next = config.GetWebAssetConfig_FixGame(m_LevelData->levelID + 1);
    EnterLevelOrLeave(next, next ? config.GetWebLevelInfo_FixGameForName(next->assetName).get() : nullptr);
}

// Leaving

// When the game is quit, the window goes without being hidden.
void UIFixGameWindow::OnDisable() {
    if (scene)
        scene->SaveAndClear();
    StarLevelWindow::OnDisable();
}

void UIFixGameWindow::EndPlay() {
    scene->SaveAndClear();
    if (play) {
        AudioManager::I().StopLoopSound(std::exchange(loopSoundList, {}));
        AudioManager::I().StopAllSound();
        EndGuide();
    }
    StarLevelWindow::EndPlay();
    HideTips(false);
    fixGameQuestionList.clear();
    for (const Node* list : {m_TargetList, m_Marks})
        while (list->ChildCount() > 0)
            list->Children().back()->DestroyNow();
    progress.reset();
}

template WindowClass ClassOf<UIFixGameWindow>();

} // namespace vistrel
