#include "app/devtools/LogConsole.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "shell/hub/HubTest.h"

namespace vistrel {
namespace {

class OverlayTest : public StartedHubTest {
public:
    void PressF6() {
        Input::I().FeedKey(Key::F6);
        Frames(2);
    }

    void Open() {
        PressF6();
        Tap("Small/Fps");
    }

    bool Shows(std::string_view path, std::string_view text) {
        Frames(2);
        return TextOf(WaitFor(path)).find(text) != std::string::npos;
    }

    Color Alarm() {
        Frames(2);
        return WaitFor("Large/Fps/Text").Get<Label>()->color;
    }

    static void Picture(std::string_view name) {
        if (const char* folder = std::getenv("VISTREL_SHOTS"))
            Shot(Concat(folder, "/Overlay-", name, ".png"));
    }
};

TEST_F(OverlayTest, ComesAndGoesWithF6AndStaysOnTheScreen) {
    EXPECT_FALSE(Find("PerformanceSystem/Window"));
    PressF6();
    Wait(1.1);
    EXPECT_TRUE(Shows("Small/Fps", "FPS:59") || Shows("Small/Fps", "FPS:60"));

    const Node& window = WaitFor("PerformanceSystem/Window");
    Drag(WaitFor("Small/Title"), {800, -300});
    EXPECT_NEAR(window.Position().x, 800, 30);
    Picture("Small");
    Tap("Small/Fps");
    EXPECT_EQ(window.Position().x, 1080 - 980);

    PressF6();
    EXPECT_FALSE(window.IsActive());
}

TEST_F(OverlayTest, TheConsoleHoldsWhatWasLoggedBeforeItOpened) {
    ExpectError("<b>burnt");
    Log::Info("kettle is on");
    Open();
    EXPECT_TRUE(Shows("Log/View", "[Info] [10:00:00] kettle is on"));

    Tap("Bar/Clear");
    EXPECT_EQ(Alarm(), Color::White());
    Log::Info("toast is in");
    Log::Warning("smoke");
    EXPECT_EQ(Alarm().g, 0.92156863f);
    Guard("the toaster", [] { throw std::runtime_error("<b>burnt"); });
    EXPECT_EQ(Alarm(), (Color{1, 0, 0, 1}));
    EXPECT_TRUE(Shows("Log/Bar", "Info [1]\nWarning [1]\nError [1]\nFatal [0]"));

    Tap("Bar/Info");
    EXPECT_FALSE(Shows("Log/View", "toast"));
    Tap(WaitFor("Log/View/List").ChildAt(1));
    EXPECT_TRUE(Shows("Log/Detail", "<b>burnt\r\n\r\nthe toaster"));
    Picture("Console");
}

TEST_F(OverlayTest, AFloodOfEntriesKeepsTheLatestInAFewRows) {
    Open();
    Tap("Bar/Clear");
    for (size_t i = 0; i < LogHistory::mostEntries + 500; ++i)
        Log::Info("entry ", i, ".");
    EXPECT_TRUE(Shows("Log/View", "entry 500."));
    Drag(WaitFor("Log/View"), {0, 600});
    EXPECT_TRUE(Shows("Log/View", "entry 512."));
    EXPECT_LT(WaitFor("Log/View/List").ChildCount(), 12);
}

TEST_F(OverlayTest, TheQualitySaysHowOftenIsDrawnWhatMoves) {
    Open();
    Tap("Tabs/Quality");
    const auto drawnFrames = [this] {
        int drawn = 0;
        for (int frame = 0; frame < 10; ++frame, Frames())
            drawn += !Engine::I().SkipsDrawing();
        return drawn;
    };
    const std::tuple<const char*, const char*, int, int> steps[] = {{"Lower", "Low [lowest]", 5, 5},
                                                                    {"Lower", "Low [lowest]", 5, 5},
                                                                    {"Raise", "Standard", 10, 5},
                                                                    {"Raise", "High [highest]", 10, 10}};
    for (const auto& [button, level, afterTap, atRest] : steps) {
        Tap(Concat("Actions/Quality/", button));
        EXPECT_TRUE(Shows("Facts/Rows", level));
        EXPECT_EQ(drawnFrames(), afterTap) << level;
        Wait(1.5);
        EXPECT_EQ(drawnFrames(), atRest) << level;
    }
}

TEST_F(OverlayTest, TheProcessorsFirstSampleIsNotShown) {
    Open();
    Tap("Tabs/Memory");
    EXPECT_FALSE(Shows("Facts/Rows", "% CPU"));
    Wait(1.1);
    EXPECT_FALSE(Shows("Facts/Rows", "% CPU"));
    // A machine that is busy with other tests can take several samples to one within 100 %.
    EXPECT_TRUE(RunUntil([this] { return Shows("Facts/Rows", "% CPU"); }, 30));
}

TEST_F(OverlayTest, EveryPageHasItsFactsAndTheLastOneQuits) {
    const std::pair<const char*, const char*> pages[] = {{"Memory", "MB"},
                                                         {"System", "Linux"},
                                                         {"Screen", "1080 x 1920"},
                                                         {"Quality", "Standard"},
                                                         {"Environment", "0914"}};
    Open();
    for (const auto& [page, fact] : pages) {
        Tap(Concat("Tabs/", page));
        EXPECT_TRUE(Shows("Facts/Rows", fact)) << page;
        Picture(page);
    }
    Tap("Actions/Quit");
    EXPECT_TRUE(Engine::I().IsQuitting());
}

} // namespace
} // namespace vistrel
