#include "modes/finding/hidden/FindHideGameWindow.h"

#include "core/base/ABTests.h"
#include "core/base/GameType.h"
#include "core/base/StringExtension.h"
#include "core/config/LevelRecords.h"
#include "core/config/LevelStore.h"
#include "core/content/LevelRecords.h"
#include "core/content/TextureManager.h"
#include "core/reports/FirebaseTapper.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Image.h"
#include "modes/finding/FindingModes.h"
#include "modes/finding/hidden/FindHideChapters.h"
#include "modes/level/picture/PictureTraits.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/picture/SitePicture.h"
#include "modes/level/views/OrnamentClip.h"
#include "modes/level/views/SpriteClip.h"
#include "shell/ads/LimitTimeAD.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/TaskConfig.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/WindowTable.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {
namespace {

constexpr int firstOrdinaryChapter = FindHideChapters::firstOrdinary;
constexpr float rootToPicture = 1.4f; // the room in which the picture can be panned

void CheckAdjustCode(int chapterID, int levelID) {
    const std::pair<int, const char*> events[] = {
        {1, FirebaseTapper::FindHide_1}, {5, FirebaseTapper::FindHide_5}, {10, FirebaseTapper::FindHide_10}};
    for (const auto& [level, event] : events)
        if (chapterID == firstOrdinaryChapter && levelID == level)
            FirebaseTapper::FirebaseReport(event);
}

constexpr PictureTraits findHideTraits{.mode = findHideMode,
                                       .starTable = ModeNumber::FindHide,
                                       .loadTip = 1,
                                       .tutorialFlag = 1,
                                       .guide = 4,
                                       .passTask = TaskTarget::FindHidePassed,
                                       .threeStarTask = TaskTarget::FindHideThreeStars,
                                       .milestones = "findHide",
                                       .timedOffer = LimitTimeAD::Scanners,
                                       .scanPace = {.firstRevealSeconds = 0.1f, .sweepUpSeconds = 1.3f},
                                       .showStarAnim = true,
                                       .countPass = PlayerDataHelper::AddFindHideCompleteNum,
                                       .reportPass = CheckAdjustCode,
                                       .findsBeforeGoalTip = 2,
                                       .missSpreads = true};

const NormalLevelConfig* StartingLevel() {
    const ChapterConfig* chapter = LevelStore::I().GetChapterConfig_FindHide(firstOrdinaryChapter);
    return chapter && !chapter->levels.empty() ? &chapter->levels.front() : nullptr;
}

} // namespace

FindHideGameWindow::FindHideGameWindow() : TargetBarGameWindow(findHideTraits) {}

WindowContext FindHideGameWindow::SampleContext() {
    return LevelContextData{.chapterID = firstOrdinaryChapter, .levelID = 1, .assetName = "01_attic"};
}

void FindHideGameWindow::InitWindowOnAwake() {
    TargetBarGameWindow::InitWindowOnAwake();
    img_mainImg = Field<Image>("img_mainImg");
    img_ornament = Field("img_ornament");
}

void FindHideGameWindow::Initialize() {
    TargetBarGameWindow::Initialize();
    // Leaving leads to this level's chapter, however the level was opened.
    GameCenterController::I().LastChapterID = m_LevelData->chapterID;
    const NormalLevelConfig* first = StartingLevel();
    isFirstLevel = !ABTest_007::FromDecodeStart() && first &&
                   StringExtension::EqualsFirst(first->assetName, m_LevelData->assetName);
}

std::string FindHideGameWindow::AdjustLevelContext() const {
    return m_LevelData ? Format("findhide-{0}-{1}", m_LevelData->chapterID, m_LevelData->levelID) : "findhide-0-0";
}

std::string FindHideGameWindow::OutcomeLabel() const {
    constexpr int dailyCode = 11;
    constexpr int otherCode = 14;
    return Format("{0}-{1}-{2}", m_LevelData->chapterID == FindHideChapters::daily ? dailyCode : otherCode,
                  m_LevelData->levelID, LevelStore::I().GetMaxLevel_FindHide(false));
}

int FindHideGameWindow::LevelNumber() const {
    return LevelStore::I().GetFindHidePosition(m_LevelData->chapterID, m_LevelData->levelID);
}

// Each chapter counts its own.
std::vector<NormalLevelConfig> FindHideGameWindow::LevelsInOrder() const {
    const ChapterConfig* chapter = LevelStore::I().GetChapterConfig_FindHide(m_LevelData->chapterID);
    return chapter ? chapter->levels : std::vector<NormalLevelConfig>();
}

void FindHideGameWindow::ReturnToLevelList() {
    GameCenterController::I().ReturnToChapterWindow();
}

std::shared_ptr<ABAsset> FindHideGameWindow::RequestLevel(Owner owner) {
    const auto onRead = [this](const SpriteList& sprites, std::shared_ptr<const LevelTextureConfig> config) {
        Deliver([this, sprites, config] { return config && LoadImage(sprites, *config); });
    };
    return TextureManager::I().GetLevelAsset(std::move(owner), m_LevelData->assetName, mode.name, onRead);
}

bool FindHideGameWindow::LoadImage(std::span<const SpritePtr> sprites, const LevelTextureConfig& config) {
    const std::optional<SitePicture> picture = SitePicture::Read(m_LevelData->assetName, sprites, config, true);
    if (!picture)
        return false;
    img_mainImg->sprite = picture->main;
    View().SetPicture(picture->size, picture->size * rootToPicture, PictureView::Margin::Always);
    for (const SitePicture::Piece& piece : picture->pieces) {
        if (piece.IsDecoration()) {
            Node& ornament = Templates::I().Instantiate("UIPrefab/OrnamentClip", *img_ornament);
            ornament.Get<OrnamentClip>()->SetData(piece.id, piece.sprite, piece.site, picture->size);
        } else {
            const int index = static_cast<int>(Targets().size()) + 1;
            AddTarget(picture->PlaceTarget(piece, index, img_mainImg->GetNode()), piece.icon);
        }
    }
    return true;
}

void FindHideGameWindow::ClearPicture() {
    img_mainImg->sprite = nullptr;
    img_mainImg->GetNode().DestroyChildren();
    img_ornament->DestroyChildren();
}

void FindHideGameWindow::ShowFind(SpriteClip& target, bool passed) {
    if (progress->IsComplete())
        HoldTaps(true);
    TargetBarGameWindow::ShowFind(target, passed);
}

void FindHideGameWindow::Tutor_Move(float seconds) {
    View().DemonstratePan(lessonPan, seconds);
}

template WindowClass ClassOf<FindHideGameWindow>();

} // namespace vistrel
