#include "base/Zip.h"
#include "core/audio/AudioManager.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Files.h"
#include "engine/script/ScriptVocabulary.h"
#include "host/NativeRecords.h"
#include "modes/level/picture/FindCommands.h"
#include "modes/puzzle/classic/PuzzleBoard.h"
#include "modes/puzzle/classic/PuzzleCommands.h"
#include "modes/puzzle/classic/UIClassicPuzzleGameWindow.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/TurnTableHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "support/StartedGameTest.h"

#include <set>

namespace vistrel {
namespace {

class ClassicPuzzleTest : public StartedGameTest {
protected:
    static UICenterMasterManager& Windows() { return UICenterMasterManager::I(); }
    static UIClassicPuzzleGameWindow* FindLevel() {
        return Windows().GetGameWindowScript<UIClassicPuzzleGameWindow>(WindowID_ClassicPuzzleGameMode);
    }
    static UIClassicPuzzleGameWindow& Level() { return *Ref(FindLevel()); }
    DecodeLevelInfo& Saved() const { return *ConfigurationManager::I().GetWebLevelInfo_DecodeForName(level.assetName); }

    void Open() {
        Windows().ShowWindow(WindowID_ClassicPuzzleGameMode, level);
        if (!RunUntil([] { return FindLevel() && Level().IsInGame(); }))
            throw std::runtime_error("the level did not come into play");
    }
    // Seven things in a row, in the place of the puzzle.
    void InstallFindPicture() {
        level.assetName = "CP07_test";
        const std::string png = Pixels{80, 80, std::vector<uint8_t>(80 * 80 * 4, 255)}.EncodePng();
        std::vector<tools::ZipEntry> entries{{"sprites/maintexture.png", png}};
        Json parts;
        for (int index = 0; const char* name : {"key", "bell", "comb", "crown", "fork", "ring", "sock"}) {
            entries.push_back({Concat("sprites/", name, ".png"), png});
            parts.Push(
                Json::Object({{"name", name}, {"width", 80}, {"height", 80}, {"dx", 40 + 150 * index++}, {"dy", 600}}));
        }
        entries.push_back({"config.json", Json::Object({{"width", 1080}, {"height", 1440}, {"part", parts}}).Dump()});
        files::Replace(ResourcesUtils::GetSavedPathByName("classicpuzzle_07_test.vexel3d"), tools::PackZip(entries));
    }
    static ClassicPuzzleDragItem& InTray(int place) {
        return *Find("Slots")->Children()[place]->Child<ClassicPuzzleDragItem>("Piece");
    }
    void Drop(const ClassicPuzzleDragItem& piece, SeatPosition seat) {
        DragPiece(*this, piece, Level().Board().WorldPositionOf(seat));
    }
    bool WaitForOutcome() {
        return RunUntil([] { return Windows().HasWindowShown(WindowID_GameSuccessB); }, 4);
    }

    LevelContextData level{.chapterID = 3, .levelID = 23, .assetName = "CP07_reef"};
};

using PuzzleCutTest = GameTest;

TEST_F(PuzzleCutTest, AThousandCutsCoverEachCellOnceAndUseEveryShape) {
    std::set<std::string_view> shapes;
    for (int cut = 0; cut < 1000; ++cut) {
        std::vector<int> covers(80);
        for (const PuzzlePiece& piece : CutPuzzle()) {
            shapes.insert(piece.type);
            for (const SeatPosition cell : piece.cells) {
                ASSERT_TRUE(cell.IsOnBoard());
                ++covers[cell.Number()];
            }
        }
        ASSERT_EQ(covers, std::vector<int>(80, 1));
    }
    EXPECT_EQ(shapes.size(), 16u);
}

TEST_F(ClassicPuzzleTest, APieceRestsWhereItFitsAndOtherwiseGoesBack) {
    if (AudioManager::I().GetShakeMuteState())
        AudioManager::I().SwitchShakeState();
    Open();
    ClassicPuzzleDragItem& piece = InTray(0);
    const SeatPosition own = piece.piece.cells.front();
    const SeatPosition wrong = own == SeatPosition{4, 5} ? SeatPosition{4, 6} : SeatPosition{4, 5};
    Drop(piece, {4, -1});
    EXPECT_EQ(piece.GetNode().Parent(), &piece.Slot());

    Drop(piece, wrong);
    EXPECT_TRUE(piece.IsGrey());
    Drop(InTray(1), wrong);
    EXPECT_TRUE(InTray(1).Occupied().empty()) << "the seat is taken";
    Drop(piece, {4, -1});
    EXPECT_EQ(piece.Occupied(), piece.piece.At(wrong));
    DragPiece(*this, piece, Find("PieceTray")->WorldBounds().Center());
    EXPECT_TRUE(piece.Occupied().empty() && !piece.IsGrey());

    Drop(piece, own);
    Drop(piece, wrong);
    EXPECT_TRUE(piece.IsPlaced());
    EXPECT_EQ(host.Count(SystemDefine::ClassicPuzzleShake), 1);
    EXPECT_FALSE(Saved().passLevel);
}

TEST_F(ClassicPuzzleTest, AClosedSeatTakesNoPiece) {
    Open();
    const ClassicPuzzleDragItem& item = InTray(0);
    for (const bool isOpen : {false, true}) {
        Level().Board().SetSeatState(item.piece.cells.back(), isOpen);
        Drop(item, item.piece.cells.front());
        EXPECT_EQ(item.IsPlaced(), isOpen);
    }
}

TEST_F(ClassicPuzzleTest, TheLastPiecePassesTheLevelBeforeTheOutcome) {
    Open();
    ScriptVocabulary::I().modes.at("classicpuzzle").solve(*this);
    EXPECT_FALSE(Windows().HasWindowShown(WindowID_GameSuccessB));
    StartAgain();
    EXPECT_TRUE(Saved().passLevel);
    EXPECT_EQ(Saved().starCount, 3);
    Open();
    EXPECT_EQ(Level().Board().FoundItemNum(), 0);
}

TEST_F(ClassicPuzzleTest, ThreeStarsFlyToThePlayersLevelEachTimeAndNoneToTheWheel) {
    TurnTableHelper::TryStartEvent({.vaild = true, .eventTime = 3});
    for (int time = 0; time < 2; ++time) {
        Open();
        ScriptVocabulary::I().modes.at("classicpuzzle").solve(*this);
        const std::string stars = TextOf(WaitFor("UIGameSuccessBWindow/process"));
        EXPECT_NE(stars.find("0/"), stars.npos) << stars;
        EXPECT_EQ(TurnTableHelper::GetStarCount(), 0);
        StartAgain();
    }
}

TEST_F(ClassicPuzzleTest, AFindPicturePassesWithFourLeftAndKeepsItsFinds) {
    InstallFindPicture();
    Saved().gameType = GameType::FindHide;
    Open();
    const int targets = static_cast<int>(Level().Targets().size());
    FindTargets(*this, targets - 5);
    EXPECT_FALSE(Saved().passLevel);
    FindTargets(*this, 1);
    StartAgain();
    EXPECT_TRUE(Saved().passLevel);
    EXPECT_EQ(Saved().starCount, 1);

    Saved().gameType = GameType::FindHide;
    Open();
    EXPECT_EQ(Level().FoundCount(), targets - 4);
    const int magnifiers = PropsHelper::ChangeProp_Glass(1);
    AskForHint(*this);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), magnifiers - 1);
    for (int tenths = 0; tenths < 1250; ++tenths)
        app->engine.Frame(0.1f);
    EXPECT_FALSE(Find("limitTimeAD/badge")) << "this mode makes no timed offers";
    FindAllTargets(*this);
    EXPECT_TRUE(WaitForOutcome());
    EXPECT_EQ(Saved().starCount, 3);
    EXPECT_EQ(host.Count(SystemDefine::ShowNativeAD), 0);
}

TEST_F(ClassicPuzzleTest, ASkipForAMagnifierPassesWithoutStars) {
    PropsHelper::SetProp(PropID::Glass, 2);
    host.On(ConnectionRetain::HasIncentiveVideo, R"({"return": false})");
    Open();
    Tap("UIClassicPuzzleGameWindow/nextButton");
    Tap("UISkipLevelWindow/glassUnlock");
    EXPECT_TRUE(WaitForOutcome());
    EXPECT_TRUE(Saved().passLevel);
    EXPECT_EQ(Saved().starCount, 0);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 1);
}

TEST_F(ClassicPuzzleTest, ClosingTheAnnouncementOfTheFindPhaseLeavesTheLevelInPlay) {
    InstallFindPicture();
    Saved().gameType = GameType::FindHide;
    Open();
    Windows().ShowWindow(WindowID_ClassicPuzzleCompleteWindow);
    Tap("UIClassicPuzzleCompleteWindow/Confirm");
    WaitUntilGone("UIClassicPuzzleCompleteWindow");
    FindTargets(*this, 1);
    EXPECT_EQ(Saved().foundClips.size(), 1u);
}

TEST_F(ClassicPuzzleTest, ABundleWithoutCellsLeadsBackToTheMenu) {
    InstallFindPicture();
    ExpectError("cannot be played");
    Windows().ShowWindow(WindowID_ClassicPuzzleGameMode, level);
    EXPECT_TRUE(RunUntil([] { return Windows().HasWindowShown(WindowID_Tooltip) && !FindLevel(); }));
    EXPECT_FALSE(Saved().passLevel);
}

} // namespace
} // namespace vistrel
