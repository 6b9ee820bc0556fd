#include "modes/finding/LevelTest.h"

#include "core/time/TimeUtility.h"
#include "engine/data/Preferences.h"
#include "engine/draw/Screen.h"
#include "host/text/I18n.h"
#include "modes/level/RatingPrompt.h"
#include "modes/level/views/TargetRings.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

class HintTest : public LevelTest {
protected:
    void OpenWith(int levelID, int magnifiers, int scanners) {
        PropsHelper::SetProp(PropID::Glass, magnifiers);
        PropsHelper::SetProp(PropID::Scanner, scanners);
        Open(levelID);
    }

    Vec2 WaitForLens() {
        const Node& lens = WaitFor("GlassToolShowingItem/lens");
        Wait(0.4);
        return MiddlePixel(lens);
    }

    void Scan() {
        Tap("scanBtn");
        WaitUntilGone("scanMask");
    }

    void Use(std::string_view booster) { booster == "glass" ? AskForHint(*this) : Tap("scanBtn"); }

    static std::vector<FindScanItem*> ScanRings() { return Level().GetNode().GetAll<FindScanItem>(false); }
};

TEST_F(HintTest, TheMagnifierShowsEveryTargetWhereATapFindsIt) {
    for (const auto& [level, size] : {std::pair{5, Vec2{1080, 1920}}, {6, {1080, 2400}}, {8, {1536, 2048}}}) {
        UseScreen(size);
        OpenWith(level, 20, 0);
        const int count = static_cast<int>(Level().Targets().size());
        for (int found = 1; found <= count; ++found) {
            SCOPED_TRACE(Concat(level, ": ", Level().FindOneItem()->targetSpriteName));
            AskForHint(*this);
            const Vec2 lens = WaitForLens();
            EXPECT_LT((lens - MiddlePixel(Level().View().GetNode())).Length(), 400);
            TapAt(lens);
            ASSERT_EQ(Level().FoundCount(), found);
            EXPECT_EQ(PropsHelper::GetProp_Glass(), 20 - found);
        }
    }
}

TEST_F(HintTest, TheTipOverAnEntryPointsAtThatTargetAndThePictureStaysZoomed) {
    OpenWith(1, 1, 0);
    const int id = Level().Targets().at(2)->id;
    Node& entry = Level().GetShowingItemForID(id)->GetNode();
    Tap(entry);
    Tap("tipBtn");
    TapAt(WaitForLens());
    EXPECT_EQ(Saved(1).foundClips, std::vector{id});

    Wait(1.5);
    EXPECT_FLOAT_EQ(Level().View().Zoom(), PictureView::findTargetScale);
    EXPECT_FALSE(Find("glassBtn")) << "there is one way to the magnifier at a time";
    Tap(entry);
    EXPECT_EQ(Find("tipBtn"), nullptr);
}

TEST_F(HintTest, NextMakesWayForTheTipWhileTheWindowIsWide) {
    Screen::I().pixelSize = {1600, 900};
    OpenWith(1, 1, 0);
    const Node& next = WaitFor("nextButton");
    const Rect place = next.WorldBounds();
    Tap(Level().GetShowingItemForID(Level().Targets().back()->id)->GetNode());
    Wait(0.5);
    ASSERT_TRUE(Find("tipBtn"));
    EXPECT_EQ(next.WorldBounds().Size(), Vec2{});
    TapAt(MiddlePixel(Level().View().GetNode()));
    Wait(0.5);
    EXPECT_EQ(next.WorldBounds().Size(), place.Size());
}

TEST_F(HintTest, TheSpotlightCostsOneAndOutlastsAMissAndAPause) {
    OpenWith(1, 5, 0);
    Tap(Level().GetShowingItemForID(Level().FindOneItem()->id)->GetNode());
    Wait(0.3);
    const Vec2 button = MiddlePixel(*Find("tipBtn"));
    TapAt(MiddlePixel(Level().View().GetNode()) + Vec2{0, -700});
    WaitUntilGone("ErrorItem");
    Level().GlassToolOnClick(BaseGameWindow::anyTarget, true);
    TapAt(button);
    EXPECT_EQ(Find("ErrorItem"), nullptr);
    TapAt(button);
    const Vec2 lens = WaitForLens();
    TapAt(button);
    Level().GlassToolOnClick(BaseGameWindow::anyTarget, true);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 4);

    TapAt(MiddlePixel(*Find("pauseButton")));
    EXPECT_TRUE(IsInPlay()) << "only the lens lets a tap through";
    Back();
    Tap("UIPauseWindow/Continue");
    WaitUntilGone("UIPauseWindow");
    TapAt(lens);
    EXPECT_EQ(Level().FoundCount(), 1);
}

TEST_F(HintTest, NothingIsSpentWhenNothingIsLeftToShow) {
    OpenWith(1, 5, 5);
    FindAllTargets(*this);
    Level().GlassToolOnClick(BaseGameWindow::anyTarget, true);
    TapAt(MiddlePixel(*Find("scanBtn")));
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 5);
    EXPECT_EQ(PropsHelper::GetProp_Scanner(), 5);
    EXPECT_TRUE(WaitForOutcome());
}

TEST_F(HintTest, WithoutABoosterNothingIsShownAndPlayGoesOn) {
    OpenWith(1, 0, 0);
    for (const char* button : {"scanner", "glass"}) {
        Use(button);
        Wait(1);
        EXPECT_TRUE(!Find("lens") && !Find("scanMask"));
        Windows().CloseWindow(WindowID_Shop2Window);
        WaitForPlay();
    }
    Preferences::I().SetString(SystemDefine::HasInfiniteGlass, "value");
    AskForHint(*this);
    TapAt(WaitForLens());
    EXPECT_EQ(Level().FoundCount(), 1);
}

TEST_F(HintTest, TheScannerRingsEachTargetOnce) {
    OpenWith(8, 0, 20);
    const size_t count = Level().Targets().size();
    Scan();
    EXPECT_EQ(ScanRings().size(), 3u);
    while (ScanRings().size() < count) {
        const size_t before = ScanRings().size();
        Scan();
        ASSERT_GT(ScanRings().size(), before);
    }
    for (const SpriteClip* target : Level().Targets())
        EXPECT_TRUE(std::ranges::any_of(ScanRings(), [&](const FindScanItem* ring) {
            return (MiddlePixel(ring->GetNode()) - MiddlePixel(target->GetRaycastRect())).Length() < 5;
        })) << target->targetSpriteName;

    const int left = PropsHelper::GetProp_Scanner();
    Scan();
    EXPECT_EQ(PropsHelper::GetProp_Scanner(), left - 1);
    FindTargets(*this, 1);
    Wait(0.5);
    EXPECT_EQ(ScanRings().size(), count - 1);
}

TEST_F(HintTest, ARestartInTheMiddleOfAHintLeavesNothingBehind) {
    OpenWith(1, 5, 5);
    for (const auto& [button, seconds] : {std::pair{"scanner", 1.7}, {"glass", 0.1}, {"glass", 1.0}}) {
        Use(button);
        Wait(seconds);
        Level().SkipIncentiveADOnce();
        Level().RestartLevel();
        WaitForPlay();
        EXPECT_TRUE(ScanRings().empty() && !Find("lens") && !Find("scanMask")) << button;
        FindTargets(*this, 1);
    }
}

TEST_F(HintTest, TheStageRecordCountsBoostersInTheOrderOfFirstUse) {
    StageRecord record;
    record.Begin();
    for (const int prop : {PropID::Glass, PropID::Timer, PropID::Glass})
        record.CountUse(prop);
    Wait(2.9);
    record.CountFind(4);
    AdjustHelper::StageEvent_Old event;
    record.WriteTo(event);
    EXPECT_EQ(event.use_tool, AdjustHelper::ToCustomString(std::vector<PropClip>{{43002, 2}, {43001, 1}}));
    EXPECT_EQ(event.steps_time, AdjustHelper::ToCustomString(std::vector<Step>{{4, 2}}));
}

TEST_F(HintTest, ARatingIsAskedForTwiceAndThenDaily) {
    const std::tuple<int, bool, double, bool> turns[] = {
        // level, by Next, hours later, asked
        {5, true, 0, false},  {6, false, 0, true},    {9, true, 0, false}, {10, false, 0, true},
        {11, true, 2, false}, {11, false, 23, false}, {2, true, 0, true},  {12, true, 1, false}};
    for (const auto& [level, byNext, hours, asked] : turns) {
        clock->Skip(hours * DateTime::secondsPerHour);
        TimeUtility::UpdateTime();
        EXPECT_EQ(RatingPrompt::TakeTurn(level, byNext), asked) << level;
    }
}

// With VISTREL_SHOTS set to a folder, it leaves a picture of each moment there.
TEST_F(HintTest, EveryScreenAndScriptCanBePlayedWithHints) {
    const std::tuple<int, Vec2, SystemLanguageExtend> cases[] = {
        {1, {1080, 1920}, SystemLanguageExtend::English},
        {3, {1080, 2400}, SystemLanguageExtend::ChineseSimplified},
        {7, {1536, 2048}, SystemLanguageExtend::Arabic}};
    for (const auto& [level, size, language] : cases) {
        const auto shoot = [&, level = level](std::string_view moment) {
            if (const char* folder = std::getenv("VISTREL_SHOTS"))
                Shot(Concat(folder, "/level", level, "_", moment, ".png"));
        };
        UseScreen(size);
        I18n::I().SetCurrentLanguageExtend(language);
        OpenWith(level, 12, 1);
        FindTargets(*this, 2);
        Wait(2);
        FindTargets(*this, 1);
        Wait(0.35);
        shoot("find");
        Wait(3);
        Tap("scanBtn");
        Wait(1.95);
        shoot("scanner");
        Tap(Level().GetShowingItemForID(Level().FindOneItem()->id)->GetNode());
        Wait(0.5);
        shoot("tip");
        Tap("tipBtn");
        const Vec2 lens = WaitForLens();
        shoot("magnifier");
        TapAt(lens);
        EXPECT_EQ(Level().FoundCount(), 4);
        Wait(2);
        TapAt(MiddlePixel(Level().View().GetNode()));
        Wait(0.3);
        shoot("miss");
    }
}

} // namespace
} // namespace vistrel
