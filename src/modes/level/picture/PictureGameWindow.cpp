#include "modes/level/picture/PictureGameWindow.h"

#include "core/base/ABTests.h"
#include "core/base/Debuger.h"
#include "core/base/PlatformUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/Assets.h"
#include "core/content/TextureManager.h"
#include "engine/base/Time.h"
#include "engine/ui/Button.h"
#include "modes/level/picture/BoosterCount.h"
#include "modes/level/picture/PictureTraits.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/picture/TargetBar.h"
#include "modes/level/picture/TargetTip.h"
#include "modes/level/views/ErrorItem.h"
#include "modes/level/views/SpriteClip.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/MessageManager.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/effects/EffectManager.h"
#include "shell/windows/widgets/ProcessOverlay.h"

namespace vistrel {
namespace {

constexpr float enterSeconds = 0.5f;
constexpr float enterZoom = 2;

void SlideIn(Node& bar, float direction) {
    tween::KillAll(bar);
    bar.SetY(direction * bar.Size().y);
    tween::MoveY(bar, 0, enterSeconds).SetEase(Ease::OutCubic);
}

} // namespace

GameType PictureGameWindow::GameType() const {
    return traits.gameType;
}

std::string PictureGameWindow::ModeName() const {
    return std::string(traits.modeName);
}

void PictureGameWindow::InitWindowOnAwake() {
    BaseGameWindow::InitWindowOnAwake();
    views = GetNode().GetAll<PictureView>();
    limitTimeAD = Field<LimitTimeAD>("limitTimeAD");
    processOverlay = Field<ProcessOverlay>("processOverlay");
    m_GlassCount = Field<BoosterCount>("glassCount");
    m_Room = Field("aboveBanner");
    m_TopContainer = Field("topContainer");
    m_Tray = Field("bar");
    m_TakeoutADBtn = Field("m_TakeoutADBtn");
    btn_glassTool = Field("btn_glassTool");
    btn_next = Field("btn_next");
    maskObj = Field("maskObj");
    BindButton("pauseBtn", [this] { PauseBtnOnClick(); });
    BindButton("btn_next", [this] { NextButtonOnclick(); });
    BindButton("btn_glassTool", [this] { GlassToolOnClick(anyTarget, true); });
    BindButton("m_TakeoutADBtn", [this] { TakeoutADBtnOnClick(); });
}

void PictureGameWindow::BindButton(std::string_view field, Action handler) {
    OnClick(field, [this, handler] {
        if (IsInGame)
            handler();
    });
}

void PictureGameWindow::OnEnable() {
    BaseGameWindow::OnEnable();
    EventRegister::MMEventStartListening<MessageFlowEvent>(this);
}

void PictureGameWindow::OnDisable() {
    BaseGameWindow::OnDisable();
    EventRegister::MMEventStopListening<MessageFlowEvent>(this);
}

void PictureGameWindow::OnMMEvent(const MessageFlowEvent& event) {
    if (event.VideoName == MessageManager::RefreshPackageAcquired)
        ConfigurationManager::I().WritePacakgeAcquired(traits.modeName, m_LevelData->assetName);
}

// Opening

void PictureGameWindow::ShowWindow(const WindowContext& context) {
    BaseGameWindow::ShowWindow(context);
    Initialize();
    Adapt();
    TopMenuRefreshShow();
    RefreshPropsCount();
    SetPassLevelConfig();
    LoadLevel();
    SendGameState(GameState::Started, 0);
}

void PictureGameWindow::LoadLevel() {
    loader.Start({.bundle = RequestLevel(play.get()),
                  .assetName = m_LevelData->assetName,
                  .area = area_id,
                  .tipIndex = traits.loadTip,
                  .onLoaded = [this] { OnLoaded(); },
                  .leave = [this] { ReturnToLevelList(); }});
}

void PictureGameWindow::Initialize() {
    BaseGameWindow::Initialize();
    EndPlay();
    play = std::make_unique<Object>();
    showedCompletion = false;
    InitOffers(*limitTimeAD, traits.timedOffer);
}

void PictureGameWindow::Adapt() {
    bannerHeight = PlatformUtils::GetBannerHeight();
    m_Room->Stretch({.bottom = bannerHeight});
}

void PictureGameWindow::SetPassLevelConfig() {
    const PassLevelCondition* condition =
        ConfigurationManager::I().GetPasscfgForID(traits.starTable, m_LevelData->assetName);
    if (!condition)
        return Debuger::LogWarning("未找到合适的过关条件配置");
    starRule = {0, condition->oneValue, condition->twoValue, condition->threeValue};
}

void PictureGameWindow::Deliver(std::function<bool()> build) {
    loader.Deliver([this, build = std::move(build)] { return build() && PrepareTargets(); });
}

void PictureGameWindow::AddTarget(SpriteClip& target) {
    target.FitTapArea(SpriteClip::minLength / View().RestScale());
    spriteClips.push_back(&target);
}

bool PictureGameWindow::PrepareTargets() {
    if (spriteClips.empty())
        return false;
    std::vector<int> ids;
    for (const SpriteClip* target : spriteClips)
        ids.push_back(target->id);
    starRule.maxClipCount = static_cast<int>(ids.size());
    progress.emplace(traits, *m_LevelData, starRule, ids);
    m_LevelData->restart = false;
    oldStarCount = progress->StarsAtOpening();
    ComputeStarCount(FoundCount());

    for (SpriteClip* target : spriteClips)
        if (progress->IsFound(target->id)) {
            target->Complete();
            ShowEarlierFind(*target);
        }
    shownCount = FoundCount();
    processOverlay->Init(starRule.maxClipCount, starRule.oneStarRemianCount, starRule.twoStarRemianCount,
                         starRule.threeStarRemianCount);
    ShowProgress();
    SendAdjust(Loaded, 0);
    return true;
}

void PictureGameWindow::OnLoaded() {
    if (bannerHeight > 0)
        ShowBanner();
    TextureManager::I().PerLoadNextLevelAsset(m_LevelData->levelID, traits.modeName);
    Routines::I().Start(play.get(), EnterAnimation());
}

Routine PictureGameWindow::EnterAnimation() {
    PopupGate& gate = GameCenterController::I().CanPopWindowTwo;
    gate.Hold(play.get());
    maskObj->SetActive(true);
    SlideIn(*m_TopContainer, 1);
    SlideIn(*m_Tray, -1);
    for (PictureView* view : views) {
        view->SetZoom(enterZoom);
        view->GlideTo(1, {}, enterSeconds);
    }
    co_await WaitUntil([this] { return !View().IsGliding(); });

    maskObj->SetActive(false);
    IsInGame = true;
    OnPlayStarted();
    CheckTutorial5();
    StartGuide();
    gate.Release(play.get());
}

void PictureGameWindow::StartGuide() {
    if (!SystemDefine::HasTutorial(traits.tutorialFlag))
        return;
    SystemDefine::WriteTutorial(traits.tutorialFlag);
    canShowLimitAD = false;
    hastutorial = true;
    if (traits.guidesAnyLevel || (m_LevelData->levelID == 1 && FoundCount() == 0))
        GameCenterController::I().GetTutorialWindow().ShowWindow(
            {.index = traits.guide, .canDestroyTutorialWindow = true});
}

// Playing

void PictureGameWindow::Update() {
    BaseGameWindow::Update();
    if (targetGlassItem)
        View().KeepInSight(targetGlassItem->GetCenterAnchorPosition());
    else if (IsInGame && !maskObj->IsActiveSelf())
        StepOffers();
}

// Leaving

void PictureGameWindow::ReleaseLevel() {
    EndPlay();
    BaseGameWindow::ReleaseLevel();
}

void PictureGameWindow::EndPlay() {
    play.reset();
    loader.Release();
    CloseGlassToolView();
    EffectManager::I().Clear();
    GetErrorItem().Hide();
    limitTimeAD->Hide();
    maskObj->SetActive(false);
    spriteClips.clear();
    progress.reset();
    ClearPicture();
}

} // namespace vistrel
