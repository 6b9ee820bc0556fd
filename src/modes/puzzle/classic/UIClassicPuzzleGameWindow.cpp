#include "modes/puzzle/classic/UIClassicPuzzleGameWindow.h"

#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/content/LevelRecords.h"
#include "core/content/ResourcesUtils.h"
#include "core/reports/PlReportHelper.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Image.h"
#include "host/VexelAgent.h"
#include "modes/level/DecodeSequence.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/picture/SitePicture.h"
#include "modes/puzzle/classic/PuzzleBoard.h"
#include "modes/puzzle/classic/PuzzleMode.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/widgets/ProcessOverlay.h"

namespace vistrel {
namespace {

constexpr int outcomeCode = 21;
constexpr float rootToPicture = 1.4f; // the room in which the picture can be panned
constexpr int milestoneLevels[] = {1, 5, 10, 15};

// The levels of a festival are in no chapter.
void CheckAdjustCode(int chapterID, int levelID) {
    if (chapterID > 0 && std::ranges::count(milestoneLevels, levelID) > 0)
        AdjustHelper::SendOccasion(Concat("decode.", levelID));
}

void Pass(const LevelSave& save) {
    save.info->passLevel = true;
    save.unlockNextLevel();
    save.write();
}

constexpr PictureTraits puzzleTraits{.mode = classicPuzzleMode,
                                     .loadTip = 10,
                                     .timedOffer = LimitTimeAD::Scanners,
                                     .scanPace = {.firstRevealSeconds = 0.1f, .sweepUpSeconds = 1.3f},
                                     .showStarAnim = true,
                                     .countPass = PlayerDataHelper::AddDecodeCompleteNum,
                                     .reportPass = CheckAdjustCode,
                                     .missSpreads = true,
                                     .saveOf = SaveOf,
                                     .countsForTasks = false};

} // namespace

UIClassicPuzzleGameWindow::UIClassicPuzzleGameWindow() : TargetBarGameWindow(puzzleTraits) {
    hasNativeAds = false;
}

WindowContext UIClassicPuzzleGameWindow::SampleContext() {
    return LevelContextData{.chapterID = 3, .levelID = 23, .assetName = "CP07_reef"};
}

std::string UIClassicPuzzleGameWindow::AdjustLevelContext() const {
    return m_LevelData ? Concat("classicpuzzle-", m_LevelData->chapterID, "-", m_LevelData->levelID)
                       : "classicpuzzle-0-0";
}

// Opening

void UIClassicPuzzleGameWindow::InitWindowOnAwake() {
    TargetBarGameWindow::InitWindowOnAwake();
    img_mainImg = Field<Image>("img_mainImg");
    m_ProcessOverlay = Field<ProcessOverlay>("processOverlay");
    Field<Image>("m_LightCover")->SetAlpha(ABTest_015::GetLightCoverTransparence());
    board = &GetNode().Add<PuzzleBoard>();
    board->onPlaced.Add(this, [this] { OnPiecePlaced(); });
    board->onLanded.Add(this, [this] { CheckPuzzleComplete(); });
}

void UIClassicPuzzleGameWindow::Initialize() {
    TargetBarGameWindow::Initialize();
    duration = 0; // play time is not resumed in this mode
}

ABAssetPtr UIClassicPuzzleGameWindow::RequestLevel(Owner owner) {
    save = SaveOf(*m_LevelData).ToPlay(m_LevelData->assetName);
    if (m_LevelData->restart)
        KeyValueUtils::SetInt(FinishKey(), 0);
    puzzleOrHideSwitch = save.info->gameType == GameType::FindHide;
    if constexpr (ABTest_016::ContainClassPuzzleMode2())
        puzzleOrHideSwitch |= KeyValueUtils::GetInt(FinishKey()) == 1;
    RefreshMode();
    const auto onRead = [this](const SpriteMap& sprites, std::shared_ptr<const LevelTextureConfig> config) {
        canBeSearched = config != nullptr;
        if (puzzleOrHideSwitch)
            Deliver([=, this] { return config && LoadFindHide(sprites, *config); });
        else
            loader.Deliver([=, this] { return LoadClassicPuzzle(sprites); });
    };
    return TextureManager::I().GetLevelAsset_ClassicPuzzle(std::move(owner), m_LevelData->assetName, onRead);
}

void UIClassicPuzzleGameWindow::RefreshMode() {
    for (const char* field : {"view", "boosters", "entryRow"})
        Field(field)->SetActive(puzzleOrHideSwitch);
    for (const char* field : {"puzzle", "pieceTray"})
        Field(field)->SetActive(!puzzleOrHideSwitch);
    starRule = puzzleOrHideSwitch ? StarRule{.oneStarRemianCount = 4, .twoStarRemianCount = 2} : StarRule{};
    Adapt();
}

// The pieces' tray takes what the board leaves free, so that a thumb finds a strip above them by which to scroll it.
void UIClassicPuzzleGameWindow::Adapt() {
    if (Screen::I().IsWide())
        return;
    constexpr float margin = 24;
    constexpr float targetBar = 300; // as much as the view of the picture leaves
    constexpr float lowestTray = 340;
    constexpr float highestTray = 470;
    Node& puzzle = *Field("puzzle");
    const float topBar = Field("topContainer")->Size().y;
    const float spare = Field("aboveBanner")->Size().y - topBar - puzzle.Size().y - 3 * margin;
    const float trayHeight = puzzleOrHideSwitch ? targetBar : std::clamp(spare, lowestTray, highestTray);
    Field("bar")->SetHeight(trayHeight);
    puzzle.SetY((trayHeight - topBar) / 2);
}

bool UIClassicPuzzleGameWindow::LoadClassicPuzzle(const SpriteMap& sprites) {
    const auto spriteOf = [&](const std::string& name) { return sprites.contains(name) ? sprites.at(name) : nullptr; };
    const std::string prefix = ReplaceAll(m_LevelData->assetName, "CP", "").substr(0, 2);
    std::vector<SpritePtr> cells;
    for (int number = 0; number < SeatPosition::Row_X * SeatPosition::Row_Y; ++number)
        cells.push_back(spriteOf(Concat(prefix, "_", number)));
    if (!spriteOf("maintexture") || std::ranges::count(cells, SpritePtr()) > 0) {
        Log::Error("The level ", m_LevelData->assetName, " cannot be played: it lacks its picture or a cell");
        return false;
    }
    if (std::exchange(m_LevelData->restart, false))
        save.info->foundClips.clear();
    board->Deal(spriteOf("maintexture"), cells);
    starRule.maxClipCount = static_cast<int>(board->Pieces().size());
    BeginProgress(0);
    return true;
}

bool UIClassicPuzzleGameWindow::LoadFindHide(const SpriteMap& sprites, const LevelTextureConfig& config) {
    SpriteList list;
    for (const auto& [name, sprite] : sprites)
        list.push_back(sprite);
    const std::optional<SitePicture> picture = SitePicture::Read(m_LevelData->assetName, list, config, false);
    if (!picture)
        return false;
    img_mainImg->sprite = picture->main;
    View().SetPicture(picture->size, picture->size * rootToPicture, PictureView::Margin::Always);
    for (int index = 0; const SitePicture::Piece& piece : picture->pieces)
        AddTarget(picture->PlaceTarget(piece, ++index, img_mainImg->GetNode()), piece.icon);
    return true;
}

Routine UIClassicPuzzleGameWindow::EnterAnimation() {
    TextureManager::I().PerLoadNextLevelAsset(m_LevelData->assetName, ResourcesUtils::GroupType_Decode);
    oldStarCount = 0;
    co_await Seconds{enterSeconds};
    SetPhase(Phase::Playing);
    if (std::exchange(announcesFindPhase, false))
        UICenterMasterManager::I().ShowWindow(WindowID_ClassicPuzzleCompleteWindow);
}

void UIClassicPuzzleGameWindow::ClearPicture() {
    board->Clear();
    img_mainImg->sprite = nullptr;
    img_mainImg->GetNode().DestroyChildren();
}

// Playing

// This mode makes no timed offers.
void UIClassicPuzzleGameWindow::Update() {
    BaseGameWindow::Update();
    if (boosters.targetGlassItem)
        KeepInSight(*boosters.targetGlassItem);
}

void UIClassicPuzzleGameWindow::ShowFind(SpriteClip& target, bool passed) {
    if (currentStarCount > 0)
        PlReportHelper::LevelPassedReport(1, PLPasslevelSaveKey);
    if (progress->IsComplete())
        HoldTaps(true);
    TargetBarGameWindow::ShowFind(target, passed);
}

void UIClassicPuzzleGameWindow::ShowProgress() {
    m_ProcessOverlay->RefreshShowing(puzzleOrHideSwitch ? ShownCount() : board->FoundItemNum());
    HoldBackFirstLevel(save.info->passLevel);
}

bool UIClassicPuzzleGameWindow::IsSearchedNext() const {
    if constexpr (ABTest_016::ContainClassPuzzleMode2())
        return canBeSearched;
    return false;
}

// The pass is saved as the last piece is let go, and not when it has landed.
void UIClassicPuzzleGameWindow::OnPiecePlaced() {
    if (ComputeStarCount(board->FoundItemNum()) == 0)
        return;
    PassPuzzle();
    if (IsSearchedNext())
        return;
    PlReportHelper::LevelPassedReport(1, PLPasslevelSaveKey);
    CheckAdjustCode(m_LevelData->chapterID, m_LevelData->levelID);
}

void UIClassicPuzzleGameWindow::PassPuzzle() {
    HoldTaps(true);
    if (IsSearchedNext())
        return KeyValueUtils::SetInt(FinishKey(), 1);
    save.info->starCount = currentStarCount = StarRule::maxStars;
    Pass(save);
}

void UIClassicPuzzleGameWindow::CheckPuzzleComplete() {
    ShowProgress();
    if (board->FoundItemNum() == starRule.maxClipCount)
        EndPuzzle();
}

void UIClassicPuzzleGameWindow::EndPuzzle() {
    if (!IsSearchedNext())
        return ShowOutcomeSoon();
    announcesFindPhase = true;
    UICenterMasterManager::I().ShowWindow(ID(), m_LevelData);
}

// Outcome

void UIClassicPuzzleGameWindow::NextButtonOnclick() {
    if (save.info->passLevel)
        return ShowCompleteWindow(true);
    ShowSkipLevelWindow([save = save, key = PLPasslevelSaveKey] {
        VexelAgent::SendMessage(SystemDefine::SendPassedLevel, 0);
        Pass(save);
        PlReportHelper::LevelPassedReport(2, key);
    });
}

std::string UIClassicPuzzleGameWindow::OutcomeLabel() const {
    return Concat(outcomeCode, "-", m_LevelData->levelID, "-", LevelStore::I().GetMaxLevel_Decode(false));
}

void UIClassicPuzzleGameWindow::ShowCompleteWindow(bool immediate) {
    showedCompletion = currentStarCount == StarRule::maxStars;
    GameSuccessCallback actions = OutcomeActions();
    actions.nextLevelID = m_LevelData->levelID + 1;
    ShowOutcome({.oldStarCount = std::exchange(oldStarCount, save.info->starCount),
                 .callback = std::move(actions),
                 .levelStr = OutcomeLabel()},
                immediate);
}

void UIClassicPuzzleGameWindow::RealEnterNextLevel() {
    const DecodeStep step = DecodeStep::After(*m_LevelData);
    onEnterNextLevel = step.level && step.window == ID(); // only then is this window kept
    step.Take([this] { ReturnToLevelList(); });
}

// Says that the picture is whole, and is now to be searched.
class UIClassicPuzzleCompleteWindow : public UIPopupWindow {
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }
    void InitWindowOnAwake() override {
        OnClick("m_ConfirmBtn", [this] { CloseWith({}); });
    }
};

template WindowClass ClassOf<UIClassicPuzzleGameWindow>();
template WindowClass ClassOf<UIClassicPuzzleCompleteWindow>();

// Spares: nothing in the game calls these.
void UIClassicPuzzleGameWindow::ForceOver() {
    PassPuzzle();
    EndPuzzle();
}

} // namespace vistrel
