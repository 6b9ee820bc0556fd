#include "modes/finding/differences/DifferentGameWindow.h"

#include "core/config/LevelStore.h"
#include "core/content/LevelRecords.h"
#include "core/content/TextureManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/finding/FindingModes.h"
#include "modes/level/picture/PicturePair.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/picture/SitePicture.h"
#include "modes/level/views/Celebration.h"
#include "modes/level/views/SpriteClip.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/TaskConfig.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/WindowTable.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {
namespace {

constexpr float fillSeconds = 0.2f;

// Levels 1 and 5 have tokens of their own, also when they are the last.
void CheckAdjustCode(int /*chapterID*/, int levelID) {
    const auto& levels = LevelStore::I().differentConfig;
    if (!levels.empty() && levelID == levels.back().levelID && levelID != 1 && levelID != 5)
        AdjustHelper::SendOccasion("different.last");
}

constexpr PictureTraits differentTraits{.mode = differentMode,
                                        .starTable = ModeNumber::Different,
                                        .loadTip = 3,
                                        .tutorialFlag = 3,
                                        .guide = 8,
                                        .passTask = TaskTarget::DifferentPassed,
                                        .threeStarTask = TaskTarget::DifferentThreeStars,
                                        .milestones = "different",
                                        .timedOffer = LimitTimeAD::Magnifiers,
                                        .scanPace = {},
                                        .showStarAnim = false,
                                        .countPass = PlayerDataHelper::AddDifferentCompleteNum,
                                        .reportPass = CheckAdjustCode,
                                        .guidesAnyLevel = true,
                                        .missSpreads = true};

} // namespace

DifferentGameWindow::DifferentGameWindow() : PictureGameWindow(differentTraits) {}

WindowContext DifferentGameWindow::SampleContext() {
    return LevelContextData{.levelID = 1, .assetName = "01_picnic"};
}

void DifferentGameWindow::InitWindowOnAwake() {
    PictureGameWindow::InitWindowOnAwake();
    m_Pair = Field<PicturePair>("MainContainer");
    text_foundCount = Field<Label>("foundCountText");
    text_totalCount = Field<Label>("totalCountText");
    processImg = Field<Image>("processImg");
}

std::string DifferentGameWindow::AdjustLevelContext() const {
    return Concat("different-", m_LevelData ? m_LevelData->levelID : 0);
}

std::string DifferentGameWindow::OutcomeLabel() const {
    return PackageLabel(m_LevelData->levelID);
}

std::string DifferentGameWindow::PackageLabel(int levelID) {
    constexpr int modeCode = 13;
    return Format("{0}-{1}-{2}", modeCode, levelID, LevelStore::I().GetMaxLevel_Different(false));
}

std::shared_ptr<ABAsset> DifferentGameWindow::RequestLevel(Owner owner) {
    const auto onRead = [this](const SpriteList& sprites, std::shared_ptr<const LevelTextureConfig> config) {
        Deliver([this, sprites, config] { return config && LoadImage(sprites, *config); });
    };
    return TextureManager::I().GetLevelAsset(std::move(owner), m_LevelData->assetName, mode.name, onRead);
}

bool DifferentGameWindow::LoadImage(std::span<const SpritePtr> sprites, const LevelTextureConfig& config) {
    const std::optional<SitePicture> picture = SitePicture::Read(m_LevelData->assetName, sprites, config, false);
    if (!picture)
        return false;
    for (SpriteClip* target : m_Pair->Build(*picture))
        AddTarget(*target);
    return true;
}

void DifferentGameWindow::ClearPicture() {
    m_Pair->Clear();
    tween::KillAll(processImg->GetNode());
    processImg->fillAmount = 0;
}

void DifferentGameWindow::ShowEarlierFind(SpriteClip& target) {
    m_Pair->SetSuccessTip(target, false);
}

void DifferentGameWindow::ShowFind(SpriteClip& target, bool passed) {
    m_Pair->SetSuccessTip(target, true);
    Celebration::Found({target.GetCenterWorldPosition(), m_Pair->GetOtherSpriteClip(target)->GetCenterWorldPosition()});
    CheckComplete(passed);
}

void DifferentGameWindow::ShowProgress() {
    PictureGameWindow::ShowProgress();
    text_foundCount->SetText(Concat(ShownCount()));
    text_totalCount->SetText(Concat("/", starRule.maxClipCount));
    tween::KillAll(processImg->GetNode());
    tween::Fill(*processImg, static_cast<float>(ShownCount()) / starRule.maxClipCount, fillSeconds);
}

// A copy that is less than twice as large as at rest only moves the point to where it is then.
Vec2 DifferentGameWindow::PositionShowing(const PictureView& view, Vec2 point) const {
    constexpr float centredFrom = 2;
    const float zoom = view.Zoom();
    return zoom < centredFrom ? -point * (view.RestScale() * (zoom - 1)) : view.PositionFor(zoom, point);
}

template WindowClass ClassOf<DifferentGameWindow>();

} // namespace vistrel
