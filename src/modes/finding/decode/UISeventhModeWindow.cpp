// Opening a level, what the scene and the guides ask of the window, and leaving.

#include "modes/finding/decode/UISeventhModeWindow.h"

#include "core/base/ABTests.h"
#include "core/base/StringExtension.h"
#include "core/base/SystemDefine.h"
#include "core/content/TextureManager.h"
#include "engine/ui/ScrollView.h"
#include "modes/finding/FindingModes.h"
#include "modes/finding/decode/GalleryReward.h"
#include "modes/level/DecodeSequence.h"
#include "modes/level/picture/BoosterCount.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/engine/Eyelids.h"
#include "modes/scenes/format/SceneLevel.h"
#include "modes/scenes/goals/HintPanel.h"
#include "modes/scenes/hooks/DecodeLevelBase.h"
#include "shell/windows/ClassOf.h"

namespace vistrel {
namespace {

constexpr float guideZoom = 1.5f;

// The flags that say that a guide has had its turn, and the guides.
constexpr int oldGuideFlag = 8;
constexpr int firstLevelFlag = 12;
constexpr int firstLevelGuide = 9;

// What its pictures cover, about the middle of the screen.
Vec2 ExtentOf(const scenes::SceneLevel& level) {
    Vec2 extent = level.scrollInfo.size;
    for (const scenes::ScenePage& page : level.pages)
        extent = {std::max(extent.x, page.mainSize.x), std::max(extent.y, page.mainSize.y)};
    return extent;
}

} // namespace

UISeventhModeWindow::UISeventhModeWindow()
    : GoalSceneWindow(decodeMode, scenes::dialects::decode, ModeNumber::Decode) {}

UISeventhModeWindow::~UISeventhModeWindow() = default;

WindowContext UISeventhModeWindow::SampleContext() {
    return LevelContextData{.chapterID = 1, .levelID = 1, .assetName = "01_treehouse"};
}

std::string UISeventhModeWindow::AdjustLevelContext() const {
    return Concat("decode-", m_LevelData ? m_LevelData->levelID : 0);
}

std::string UISeventhModeWindow::AssetHead() const {
    return StringExtension::Head(AssetName());
}

void UISeventhModeWindow::InitWindowOnAwake() {
    GoalSceneWindow::InitWindowOnAwake();
    Field<ScrollView>("scene")->SetViewport(*Field("stage"));
    bar = &Field("bar")->GetOrAdd<scenes::GoalBar>();
    tips = &Field("tips")->GetOrAdd<scenes::HintPanel>();
    blinkImg = &Field("blinkImg")->GetOrAdd<scenes::Eyelids>();
    m_remain = Field<BoosterCount>("m_remain");
    getTipBtn = Field("getTipBtn");
    overScene = Field("overScene");
    boundaryMask = Field("boundaryMask");
    if (const std::vector<GalleryReward*> popups = GetNode().GetAll<GalleryReward>(); !popups.empty())
        m_AcquireGalleryItem = popups.front();

    bar->onEntryTapped.Add(this, [this](Entry& entry) { ShowingItemOnClick(entry); });
    BindButton("m_FullMarkBtn", [this] { FullMarks(); });
    OnGatedClick("getTipBtn", [this] { GetTipButtonOnclick(); });
    OnGatedClick("resetBtn", [this] { ResetButtonOnclick(); });
    OnGatedClick("m_FeedBackBtn", [this] { FeedBackBtnOnClick(); });
}

// Opening

void UISeventhModeWindow::Initialize() {
    GoalSceneWindow::Initialize();
    isCompleted = false;
    scene->ListenToHost();
}

ABAssetPtr UISeventhModeWindow::RequestLevel(Owner owner) {
    progress.emplace(*m_LevelData);
    boosters.usedToolsInLevel = !progress->Info().unlockTips.empty();
    oldStarCount = progress->Info().starCount;
    if (!IsFestival(*m_LevelData) && IsGuideDue()) {
        offers->Stop();
        ExpectGuide(true);
    }
    return TextureManager::I().GetLevelAsset_Decode(
        owner, AssetName(),
        [this](const SpriteList& sprites, auto description, auto hints, const std::vector<std::string>& order) {
            tipClause = hints;
            tipsSort = order;
            Deliver(sprites, description);
        });
}

bool UISeventhModeWindow::IsGuideDue() const {
    if constexpr (!ABTest_011::ContainNewTutorial())
        return SystemDefine::HasTutorial(oldGuideFlag);
    const std::string head = AssetHead();
    return (head == "01" && SystemDefine::HasTutorial(firstLevelFlag)) ||
           (head == "60" && SystemDefine::HasTutorial(hintGuide));
}

void UISeventhModeWindow::FitScene(const scenes::SceneLevel& level) {
    const auto tipText = [this](std::string_view tag) { return scenes::GetTipsStrByTag(tipClause.get(), tag); };
    LevelBase = scenes::GetDecodeLevelBaseWithName(AssetHead(), {scene, overScene, blinkImg->GetNode(), tipText});
    extent = ExtentOf(level);
}

void UISeventhModeWindow::Adapt() {
    GoalSceneWindow::Adapt();
    Node& layers = scene->GetNode();
    layers.SetPosition(layers.Get<ScrollView>()->Clamped(layers.Position()));
    overScene->SetScale(layersOriginScale);
    scene->contentRect = scene->contentRect.Intersection(boundaryMask->WorldBounds());
}

void UISeventhModeWindow::ScaleScene(float scale) {
    GoalSceneWindow::ScaleScene(scale);
    boundaryMask->SetSize(extent.x > 0 && extent.y > 0 ? extent * scale : Field("stage")->Size());
}

void UISeventhModeWindow::SceneBuilt(const scenes::SceneLevel&) {
    bar->Sort(tipsSort);
    starRule.maxClipCount = GetShowingItemNum();
    progress->Begin(starRule);
    BeginProgress(FoundCount());
}

void UISeventhModeWindow::Entered() {
    TextureManager::I().PerLoadNextLevelAsset(AssetName(), mode.name);
    if (LevelBase)
        LevelBase->Init();
    bar->CheckShowingItemsOnCenter();
    if (hastutorial)
        StartGuide();
}

void UISeventhModeWindow::StartGuide() {
    constexpr bool isNew = ABTest_011::ContainNewTutorial();
    const int guide = isNew && AssetHead() == "60" ? hintGuide : firstLevelGuide;
    const bool isUntouched = progress->Info().foundClips.empty() && !progress->Info().passLevel;
    // The hint guide gives a hint away, for which the flag stays.
    hastutorial = guide == hintGuide;
    if (!isNew || !isUntouched)
        SystemDefine::WriteTutorial(guide);
    if (isUntouched && (isNew || m_LevelData->levelID == 1))
        ShowGuide(guide);
}

// Playing

void UISeventhModeWindow::Update() {
    if (LevelBase)
        LevelBase->Update();
    BaseGameWindow::Update();
    if (IsInGame())
        offers->Step(!hastutorial);
}

void UISeventhModeWindow::Blink(Vec3 seconds) {
    blinkImg->Blink(seconds);
}

void UISeventhModeWindow::InvokeAction(const scenes::result::InvokeAction& call) {
    if (LevelBase)
        LevelBase->InvokeAction(call);
}

// For the guides

Node* UISeventhModeWindow::GetTutorTarget(int id) const {
    const scenes::ZuTrigger* clip = GetZutriggerByID(id);
    return clip ? &clip->GetNode() : nullptr;
}

UISeventhModeWindow::Entry* UISeventhModeWindow::GetShowingItemByIndex(int index) const {
    return index >= 0 && index < GetShowingItemNum() ? bar->Entries()[index] : nullptr;
}

void UISeventhModeWindow::SetForbidOperation(bool value) {
    tips->forbidClose = value;
    bar->SetScrollable(!value);
}

// Leaving

void UISeventhModeWindow::EndPlay() {
    GoalSceneWindow::EndPlay();
    LevelBase.reset();
    if (m_AcquireGalleryItem)
        m_AcquireGalleryItem->Clear();
    blinkImg->SetNodeActive(false);
    tips->Reset();
    bar->SetScrollable(true);
    bar->Clear();
    progress.reset();
}

template WindowClass ClassOf<UISeventhModeWindow>();

// Spares: nothing in the game calls these.
void UISeventhModeWindow::Tutor_Zoom(float seconds) {
    Node& layers = scene->GetNode();
    const float scale = layers.Scale().x;
    tween::Sequence(play.get())
        .Append(tween::Scale(layers, scale * guideZoom, seconds))
        .Wait(seconds)
        .Append(tween::Scale(layers, scale, seconds));
}

} // namespace vistrel
