#include "modes/level/picture/PictureGameWindow.h"

#include "core/base/SystemDefine.h"
#include "core/content/TextureManager.h"
#include "modes/level/picture/PictureTraits.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/picture/TargetBar.h"
#include "modes/level/picture/TargetTip.h"
#include "modes/level/views/ErrorItem.h"
#include "modes/level/views/SpriteClip.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {

void PictureGameWindow::InitWindowOnAwake() {
    StarLevelWindow::InitWindowOnAwake();
    views = GetNode().GetAll<PictureView>();
    View().onFitted.Add(this, [this] {
        for (SpriteClip* target : spriteClips)
            FitTapArea(*target);
    });
    btn_glassTool = Field("btn_glassTool");
    BindButton("btn_glassTool", [this] { GlassToolOnClick(anyTarget, true); });
    BindButton("m_FullMarkBtn", [this] { FullMarks(); });
}

// Opening

void PictureGameWindow::Deliver(std::function<bool()> build) {
    loader.Deliver([this, build = std::move(build)] { return build() && PrepareTargets(); });
}

void PictureGameWindow::AddTarget(SpriteClip& target) {
    FitTapArea(target);
    spriteClips.push_back(&target);
}

float PictureGameWindow::LeastTapSide() const {
    return SpriteClip::minLength / View().RestScale();
}

void PictureGameWindow::FitTapArea(SpriteClip& target) const {
    target.FitTapArea(LeastTapSide());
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

    for (SpriteClip* target : spriteClips)
        if (progress->IsFound(target->id)) {
            target->Complete();
            ShowEarlierFind(*target);
        }
    BeginProgress(FoundCount());
    return true;
}

Routine PictureGameWindow::EnterAnimation() {
    TextureManager::I().PerLoadNextLevelAsset(m_LevelData->assetName, mode.name);
    PopupGate& gate = GameCenterController::I().CanPopWindowTwo;
    gate.Hold(play.get());
    for (PictureView* view : views) {
        view->SetZoom(enterZoom);
        view->GlideTo(1, {}, enterSeconds);
    }
    co_await WaitUntil([this] { return !View().IsGliding(); });

    SetPhase(Phase::Playing);
    OnPlayStarted();
    CheckTutorial5();
    StartGuide();
    gate.Release(play.get());
}

void PictureGameWindow::StartGuide() {
    if (!SystemDefine::HasTutorial(traits.tutorialFlag))
        return;
    SystemDefine::WriteTutorial(traits.tutorialFlag);
    offers->Stop();
    hastutorial = true;
    if (traits.guidesAnyLevel || (m_LevelData->levelID == 1 && FoundCount() == 0))
        GameCenterController::I().GetTutorialWindow().ShowWindow({.index = traits.guide});
}

// Playing

void PictureGameWindow::Update() {
    BaseGameWindow::Update();
    if (boosters.targetGlassItem)
        KeepInSight(*boosters.targetGlassItem);
    if (IsInGame())
        offers->Step(!hastutorial);
}

// Leaving

void PictureGameWindow::EndPlay() {
    StarLevelWindow::EndPlay();
    CloseGlassToolView();
    GetErrorItem().Hide();
    spriteClips.clear();
    clickErrorCount = 0;
    progress.reset();
    ClearPicture();
}

} // namespace vistrel
