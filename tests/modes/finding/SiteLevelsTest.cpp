// Find hidden and differences, on small levels of the test's own.

#include "core/base/PropConfig.h"
#include "core/base/StringExtension.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/LevelRecords.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Files.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "modes/level/picture/FindCommands.h"
#include "modes/level/picture/PictureGameWindow.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/views/ShowingItem_FindObj.h"
#include "modes/level/views/SpriteClip.h"
#include "modes/level/views/SuccessedTip.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "support/StartedGameTest.h"

namespace vistrel {
namespace {

class SiteLevelsTest : public StartedGameTest {
protected:
    void SetUp() override {
        StartedGameTest::SetUp();
        SystemDefine::WriteTutorial(1);
        SystemDefine::WriteTutorial(3);
    }

    static UICenterMasterManager& Windows() { return UICenterMasterManager::I(); }
    static PictureGameWindow* Level() {
        return dynamic_cast<PictureGameWindow*>(GameCenterController::I().InGameWindow.Get());
    }
    static std::string AssetOf(WindowID window) {
        const ConfigurationManager& config = ConfigurationManager::I();
        return (window == WindowID_FourthMode ? config.GetWebAssetConfig_FindHide(3, 1)
                                              : config.GetWebAssetConfig_Different(1))
            ->assetName;
    }

    // Takes the place of the mode's first level, under another name with the same number.
    static void Request(WindowID window, const LevelTextureConfig& config, std::vector<std::string> pictures) {
        const std::string asset = StringExtension::Head(AssetOf(window)) + "_made";
        const char* group = window == WindowID_FourthMode ? "FindHide" : "Different";
        const std::string folder =
            ResourcesUtils::GetSavedPathByName(ResourcesUtils::GetLevelAssetCompletelyName(asset, group));
        files::Replace(folder + "/config.json", ToJson(config).Dump());
        for (const std::string& name : pictures)
            files::Replace(Concat(folder, "/", name, ".png"),
                           Pixels{40, 40, std::vector<uint8_t>(40 * 40 * 4, 255)}.EncodePng());
        Windows().ShowWindow(
            window,
            LevelContextData{.chapterID = window == WindowID_FourthMode ? 3 : 0, .levelID = 1, .assetName = asset});
    }

    void OpenPair() {
        Request(WindowID_EighthMode,
                {1080, 760, {{.name = "cat", .dx = 200, .dy = 200}, {.name = "dog", .dx = 800, .dy = 500}}},
                {"maintexture", "cat", "dog"});
        FindTargets(*this, 0);
    }

    static int Circles() { return Level()->GetNode().GetAll<SuccessedTip>(false).size(); }
};

TEST_F(SiteLevelsTest, DecorationsAndMissingPicturesKeepTheirIdsAndThePuzzleDoesNot) {
    const LevelTextureConfig config{1080,
                                    1440,
                                    {{.name = "puzzle"},
                                     {.name = "cat"},
                                     {.name = "2-vine", .dx = 500},
                                     {.name = "lost"},
                                     {.name = "dog", .dx = 600, .dy = 700}}};
    Request(WindowID_FourthMode, config, {"a_maintexture", "puzzle", "cat", "2-vine", "dog", "dog-d"});
    FindTargets(*this, 0);
    const std::vector<SpriteClip*>& targets = Level()->Targets();
    ASSERT_EQ(targets.size(), 2u);
    EXPECT_EQ(Concat(targets[0]->id, targets[0]->index, " ", targets[1]->id, targets[1]->index), "11 42");
    EXPECT_EQ(targets[0]->GetNode().Position(), (Vec2{20 - 540, 720 - 20})) << "flush with the top left corner";
    EXPECT_EQ(Find("itemShowing/dog")->Get<ShowingItem_FindObj>()->GetSprite()->name, "dog-d");
    EXPECT_EQ(Find("ornament")->ChildCount(), 1);

    FindAllTargets(*this);
    Tap("UIGameSuccessBWindow/Menu");
    WaitFor("UIMenuWindow");
    EXPECT_TRUE(ConfigurationManager::I().GetWebLevelInfo_FindHideForName(AssetOf(WindowID_FourthMode))->passLevel);
}

TEST_F(SiteLevelsTest, ABrokenBundleSaysSoOnceAndLeavesAUsableList) {
    ExpectError("cannot be played");
    for (const auto& [window, list] : {std::pair{WindowID_FourthMode, "UIChapterWindow/Level_1"},
                                       {WindowID_EighthMode, "BottomContainer/findmode"}}) {
        Request(window, {1080, 760, {{.name = "cat"}}}, {"cat"});
        EXPECT_EQ(TextOf(WaitFor("UITooltipWindow")), GameUtility::GetText("LoadFail"));
        WaitUntilGone("UITooltipWindow");
        EXPECT_FALSE(RunUntil([] { return Find("UITooltipWindow") != nullptr; }, 2));
        EXPECT_FALSE(Windows().GetGameWindow(window));
        EXPECT_TRUE(GameCenterController::I().CanPopWindow.IsOpen());
        Tap(list);
        GameCenterController::I().ReturnToMenuWindow();
    }
}

TEST_F(SiteLevelsTest, ATapOnTheUnseenTwinCirclesBothCopiesAndIsSaved) {
    OpenPair();
    const Vec2 twin = MiddlePixel(*Find("mainImage_2/dog"));
    TapAt(twin);
    EXPECT_EQ(Level()->FoundCount(), 1);
    EXPECT_EQ(Circles(), 2);
    EXPECT_EQ(TextOf(*Find("foundCountText")) + TextOf(*Find("totalCountText")), "1/2");
    Wait(Input::doubleClickSeconds);
    TapAt(twin);
    EXPECT_TRUE(Find("ErrorItem")) << "a found difference is no target any more";

    StartAgain();
    OpenPair();
    EXPECT_EQ(Circles(), 2);
    FindAllTargets(*this);
    WaitFor("UIGameSuccessBWindow");
}

TEST_F(SiteLevelsTest, TheMagnifierKeepsADifferenceWhereTheWholePictureHasIt) {
    PropsHelper::SetProp(PropID::Glass, 2);
    OpenPair();
    PictureView& view = Level()->View();
    for (const float zoom : {1.f, 1.5f}) {
        const SpriteClip* marked = Level()->FindOneItem();
        const Vec2 place = marked->GetCenterAnchorPosition() * view.RestScale();
        view.SetZoom(zoom);
        AskForHint(*this);
        const Node& lens = WaitFor("GlassToolShowingItem/lens");
        EXPECT_LT((view.Content().Position() - place * (1 - zoom)).Length(), 1) << zoom;
        Wait(0.4);
        TapAt(MiddlePixel(*Find("mainImage_2/" + marked->targetSpriteName)));
        EXPECT_FALSE(marked->completed) << "only the lens lets a tap through";
        TapAt(MiddlePixel(lens));
        EXPECT_TRUE(marked->completed);
        EXPECT_FALSE(Find("lens"));
    }
}

TEST_F(SiteLevelsTest, TheMagnifierLeavesAWholePictureInPlace) {
    PropsHelper::SetProp(PropID::Glass, 3);
    Request(
        WindowID_FourthMode,
        {1080,
         1440,
         {{.name = "cat", .dx = 300, .dy = 500}, {.name = "dog", .dx = 1030, .dy = 500}, {.name = "owl", .dy = 1390}}},
        {"a_maintexture", "cat", "dog", "owl"});
    FindTargets(*this, 0);
    const Node& picture = Level()->View().Content();
    const Vec2 atRest = picture.Position();
    for (int found = 1; found <= 3; ++found) {
        AskForHint(*this);
        const Node& lens = WaitFor("GlassToolShowingItem/lens");
        EXPECT_LT((picture.Position() - atRest).Length(), 1) << found;
        Wait(0.4);
        TapAt(MiddlePixel(lens));
        EXPECT_EQ(Level()->FoundCount(), found) << "the last one lies below the scanner's button";
        Wait(1);
    }
}

TEST_F(SiteLevelsTest, MissesAreCountedInFivesAndFullMarksEndsTheLevel) {
    OpenPair();
    const Vec2 nothing = MiddlePixel(*Find("mainImage_1"));
    std::string counts;
    for (int i = 0; i < 6; ++i) {
        TapAt(nothing);
        TapAt(nothing); // only shakes the mark
        counts += Concat(Level()->MissCount());
        WaitUntilGone("ErrorItem");
    }
    EXPECT_EQ(counts, "123401");
    FindTargets(*this, 1);
    EXPECT_EQ(Level()->MissCount(), 0);

    EXPECT_FALSE(Find("fullMarkBtn"));
    Level()->FullMarks();
    WaitFor("StarsFull/Star3/Lit");
}

TEST_F(SiteLevelsTest, APausedLevelStandsStillWithItsMarks) {
    PropsHelper::SetProp(PropID::Glass, 2);
    PropsHelper::SetProp(PropID::Scanner, 1);
    const auto screen = [] {
        const std::string file = Folders::I().data + "/screen.png";
        Shot(file);
        return files::Read(file).value();
    };
    for (const WindowID window : {WindowID_FourthMode, WindowID_EighthMode}) {
        // Near the top, where the pause window does not hide them.
        Request(window, {1080, 1440, {{.name = "cat", .dx = 200, .dy = 60}, {.name = "dog", .dx = 800, .dy = 60}}},
                {"maintexture", "cat", "dog"});
        FindTargets(*this, 0);
        if (window == WindowID_FourthMode) {
            Tap("scanBtn");
            Wait(5);
            ASSERT_TRUE(Find("FindScanItem"));
        }
        AskForHint(*this);
        WaitFor("GlassToolShowingItem/lens");
        Back();
        WaitFor("UIPauseWindow");
        Wait(2);
        const std::string before = screen();
        Wait(0.4);
        EXPECT_TRUE(screen() == before) << static_cast<int>(window);
        GameCenterController::I().ReturnToMenuWindow();
    }
}

TEST_F(SiteLevelsTest, OnAWideScreenTheCopiesStandSideBySide) {
    OpenPair();
    for (const auto& [screen, abreast] : {std::pair{Vec2{1920, 1080}, true}, {{1080, 1920}, false}}) {
        Screen::I().pixelSize = screen;
        Wait(0.5);
        const Vec2 way = MiddlePixel(*Find("mainImage_2")) - MiddlePixel(*Find("mainImage_1"));
        EXPECT_NEAR(abreast ? way.y : way.x, 0, 1);
        EXPECT_GT(abreast ? way.x : -way.y, screen.x * 0.4f);
        EXPECT_GT(Find("mainImage_1")->WorldBounds().min.x, Screen::I().ToWorld({}).x);
    }
}

TEST_F(SiteLevelsTest, ACircleIsAsLargeInAnyWindow) {
    OpenPair();
    TapAt(MiddlePixel(*Find("mainImage_2/dog")));
    for (const Vec2 screen : {Vec2{1920, 1080}, {1080, 1920}, {900, 900}}) {
        Screen::I().pixelSize = screen;
        Wait(0.5);
        for (const SuccessedTip* circle : Level()->GetNode().GetAll<SuccessedTip>())
            EXPECT_NEAR(circle->GetNode().WorldBounds().Size().x / Screen::worldPerUnit, 125, 1) << screen.x;
    }
}

TEST_F(SiteLevelsTest, BothCopiesShowTheSamePartWhicheverIsMoved) {
    OpenPair();
    const Node& first = *Find("mainImage_1/mainImage");
    const Node& second = *Find("mainImage_2/mainImage");
    const auto expectTogether = [&] {
        Wait(1);
        EXPECT_NEAR(first.Scale().x, second.Scale().x, 1e-3);
        EXPECT_LT((first.Position() - second.Position()).Length(), 1);
    };
    Pinch(*Find("mainImage_2"), 2);
    expectTogether();
    EXPECT_GT(Level()->View().Zoom(), 1.5);
    for (const char* copy : {"mainImage_2", "mainImage_1"}) {
        const Vec2 before = first.Position();
        Drag(*Find(copy), {-80, 40});
        expectTogether();
        EXPECT_NE(first.Position(), before);
    }

    PropsHelper::SetProp(PropID::Glass, 1);
    AskForHint(*this);
    expectTogether();
    TapAt(MiddlePixel(WaitFor("GlassToolShowingItem/lens")));
    EXPECT_EQ(Level()->FoundCount(), 1);
}

} // namespace

} // namespace vistrel
