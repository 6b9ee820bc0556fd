// Opening a level, its outcome, and leaving.

#include "modes/puzzle/fixgame/UIFixGameWindow.h"

#include "core/base/StringExtension.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/content/TextureManager.h"
#include "engine/base/Time.h"
#include "engine/ui/Label.h"
#include "modes/puzzle/fixgame/FixGameMode.h"
#include "modes/puzzle/fixgame/SceneMasks.h"
#include "shell/windows/ClassOf.h"

namespace vistrel {
namespace {

constexpr int outcomeCode = 81;
constexpr float ShowShakeInterval = 30;
constexpr std::string_view guidedLevel = "03";

} // namespace

UIFixGameWindow::UIFixGameWindow() : GoalSceneWindow(fixGameMode, scenes::dialects::fixGame) {
    hasNativeAds = false;
}

WindowContext UIFixGameWindow::SampleContext() {
    return LevelContextData{.levelID = 1, .assetName = "03_carousel"};
}

std::string UIFixGameWindow::AdjustLevelContext() const {
    return Concat("fixgame-", m_LevelData ? m_LevelData->levelID : 0);
}

void UIFixGameWindow::InitWindowOnAwake() {
    GoalSceneWindow::InitWindowOnAwake();
    m_TipsText = Field<Label>("m_TipsText");
    m_GlassBtn = Field("btn_glassTool");
    m_FeedBackBtn = Field("m_FeedBackBtn");
    m_TargetList = Field("m_TargetList");
    m_Marks = Field("m_Marks");
    BindButton("btn_glassTool", [this] { GlassBtnOnClick(); });
    BindButton("m_FeedBackBtn", [this] { FeedBackBtnOnClick(); });
}

// Opening

void UIFixGameWindow::Initialize() {
    GoalSceneWindow::Initialize();
    duration = 0; // play time is not resumed in this mode
    ShouShakeTimer = 0;
    offers->Stop();
    scene->ListenToHost();
}

ABAssetPtr UIFixGameWindow::RequestLevel(Owner owner) {
    progress.emplace(AssetName());
    oldStarCount = progress->Info().starCount;
    ExpectGuide(StringExtension::Head(AssetName()) == guidedLevel && SystemDefine::HasTutorial(firstLevelGuide));
    return TextureManager::I().GetSceneAsset(owner, AssetName(), mode.name,
                                             [this](const SpriteList& sprites, auto description, auto hints) {
                                                 tipClause = hints;
                                                 Deliver(sprites, description);
                                             });
}

void UIFixGameWindow::SceneBuilt(const scenes::SceneLevel& level) {
    AdaptContentSize(*scene, level);
    RestoreGoals();
    starRule = progress->Rule();
    progress->Begin();
    BeginProgress(FoundCount());
}

void UIFixGameWindow::Entered() {
    GameCallBack();
    if (std::exchange(hastutorial, false))
        ShowGuide(firstLevelGuide);
}

// Playing

void UIFixGameWindow::Update() {
    BaseGameWindow::Update();
    if (IsInGame() && (ShouShakeTimer += Time::Delta()) > ShowShakeInterval)
        GameCallBack();
}

// Scripts answer this by nudging a player who may be stuck.
void UIFixGameWindow::GameCallBack() {
    ShouShakeTimer = 0;
    for (scenes::ZuTrigger* clip : scene->Triggers())
        clip->GameCallBack();
}

// Outcome

void UIFixGameWindow::NextButtonOnclick() {
    GoOnOrSkip([saved = *progress]() mutable { saved.Skip(); });
}

void UIFixGameWindow::ShowCompleteWindow(bool immediate) {
    const int levelID = m_LevelData->levelID;
    showedCompletion = FoundCount() == starRule.maxClipCount;
    GameSuccessCallback actions = OutcomeActions();
    actions.nextLevelID = levelID + 1;
    actions.TaskAciton = {}; // from a repair, the way does not lead to the tasks
    ShowOutcome({.oldStarCount = std::exchange(oldStarCount, progress->Info().starCount),
                 .callback = std::move(actions),
                 .levelStr = Concat(outcomeCode, "-", levelID, "-", LevelStore::I().GetMaxLevel_FixGame(false))},
                immediate);
}

// Leaving

void UIFixGameWindow::EndPlay() {
    GoalSceneWindow::EndPlay();
    HideTips(false);
    fixGameQuestionList.clear();
    for (const Node* list : {m_TargetList, m_Marks})
        while (list->ChildCount() > 0)
            list->Children().back()->DestroyNow();
    progress.reset();
}

template WindowClass ClassOf<UIFixGameWindow>();

} // namespace vistrel
