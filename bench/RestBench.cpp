// What the game costs while nobody touches it, in processor time of all threads in one second of real time: 50 ms are
// 5 % of a core. The pictures are drawn by the processor, as on a computer without a graphics card. Each is measured in
// an upright window and in the wide one of a desktop, which has 2.7 times as many pixels.

#include "StartedBench.h"

#include "core/base/SystemDefine.h"
#include "engine/data/Preferences.h"
#include "engine/draw/Renderer.h"
#include "engine/input/Input.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/maps/shell/AppStart.h"
#include "modes/maps/shell/GuideManager.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/UIMenuWindow.h"

#include <ctime>

namespace vistrel {
namespace {

constexpr Vec2 upright{546, 972};
constexpr Vec2 wide{1600, 900};

// Draws all of every frame, as if everything moved.
struct Unrest : Component {
    void LateUpdate() override {
        Input::I().FeedMove(0, {});
        Renderer::I().ForgetScreen();
    }
};

class Onlooker : public StartedBench {
public:
    explicit Onlooker(Vec2 windowSize) : StartedBench(windowSize) {
        // Past all lessons, whose hands never rest.
        SystemDefine::WriteTutorial(1);
        Preferences::I().SetInt("DetectiveTutorial_Step1", 1);
        Preferences::I().SetInt(maps::AppStart::KEY_LISTSHOWHANDTIP, 1);
        for (const maps::GuideConfig& step : maps::GuideManager::FindLargeSteps())
            step.FinishGuide();
    }

    void Open(const char* mode, const char* asset) {
        const ScriptVocabulary::Mode& opened = ScriptVocabulary::I().modes.at(mode);
        opened.open(asset);
        if (!RunUntil(opened.isInPlay, 30))
            throw std::runtime_error(Concat(asset, " did not open"));
    }

    // Some seconds after the last input, in long steps.
    void Settle(bool restless) {
        constexpr float step = 0.1f;
        for (float seconds = 0; seconds < 10; seconds += step)
            app->engine.Frame(step);
        if (restless)
            Scene::Root().AddChild("Unrest").Add<Unrest>();
        Wait(0.2);
    }

    void Measure(benchmark::State& state) {
        for (auto _ : state) {
            const std::clock_t start = std::clock();
            Wait(1);
            state.SetIterationTime(static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
        }
    }
};

Comparison::Plan Resting(std::string name, Vec2 windowSize, std::function<void(Onlooker&)> open, double maxMillis) {
    const auto measure = [=](bool restless) {
        return [=](benchmark::State& state) {
            Onlooker onlooker(windowSize);
            open(onlooker);
            onlooker.Settle(restless);
            onlooker.Measure(state);
        };
    };
    return {.name = Concat("A second of ", name, windowSize == wide ? ", wide" : ""),
            .run = measure(false),
            .baseline = measure(true),
            .maxMillis = maxMillis,
            .timesItself = true,
            .baselineTimesItself = true,
            .repetitions = 3};
}

// In both windows.
class Rest {
public:
    // A list stands still, however large it is.
    Rest(const char* name, int panelID) : Rest(name, Page(panelID), 50, 50) {}

    static Rest Museum() { return Rest("MuseumRect", Page(PanelID::Museum), 400, 400 * morePixels); }
    static Rest Level(const char* mode, const char* asset, double maxMillis) {
        const auto open = [=](Onlooker& onlooker) { onlooker.Open(mode, asset); };
        return Rest(Concat(mode, " ", asset), open, maxMillis, maxMillis * morePixels);
    }
    // It stands still as a list does.
    static Rest PausedLevel() {
        const auto open = [](Onlooker& onlooker) {
            onlooker.Open("findobj", "12");
            onlooker.Tap("pauseButton");
        };
        return Rest("a paused level", open, 50, 50);
    }

private:
    static constexpr double morePixels = 2.7;

    Rest(std::string name, std::function<void(Onlooker&)> open, double maxUpright, double maxWide)
        : inUpright(Resting(name, upright, open, maxUpright)), inWide(Resting(name, wide, open, maxWide)) {}

    static std::function<void(Onlooker&)> Page(int panelID) {
        return [panelID](Onlooker&) { UIMenuWindow::Find()->GotoTargetPanel(panelID); };
    }

    Comparison inUpright;
    Comparison inWide;
};

const Rest resting[] = {
    {"DecodeRect", PanelID::Decode},
    {"FixGameRect", PanelID::FixGame},
    {"DetectiveRect", PanelID::Detective},
    {"Detective2Rect", PanelID::Detective2},
    Rest::Museum(), // its visitors walk about
    {"FindHideRect", PanelID::FindHide},
    {"FindObjRect", PanelID::FindObj},
    {"DifferentRect", PanelID::Different},
    {"BigMapRect", PanelID::BigMap},
    {"FindCatRect", PanelID::FindCat},
    {"ChallengeRect", PanelID::Challenge},
    {"AIFindRect", PanelID::AIFind},
    Rest::Level("findobj", "02", 400),
    Rest::Level("maps", "1", 600),
    Rest::PausedLevel(),
};

} // namespace
} // namespace vistrel
