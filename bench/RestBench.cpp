// What the game costs while nobody touches it, in processor time of all threads in one second of real time: 50 ms are
// 5 % of a core. The pictures are drawn by the processor, as on a computer without a graphics card.

#include "Bench.h"

#include "core/base/SystemDefine.h"
#include "engine/data/Preferences.h"
#include "engine/data/SaveStore.h"
#include "engine/draw/Renderer.h"
#include "engine/input/Input.h"
#include "engine/script/Pilot.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/maps/shell/AppStart.h"
#include "modes/maps/shell/GuideManager.h"
#include "shell/menu/MenuGuides.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/UIMenuWindow.h"

#include <ctime>

namespace vistrel {
namespace {

// Draws all of every frame, as if everything moved.
struct Unrest : Component {
    void LateUpdate() override {
        Input::I().FeedMove(0, {});
        Renderer::I().ForgetScreen();
    }
};

class Onlooker : public BenchApp, public Pilot {
public:
    Onlooker() : BenchApp(Vec2{546, 972}) {
        SaveStore::I().waitsForDisk = false; // as in a window
        // Past all lessons, whose hands never rest.
        SystemDefine::WriteTutorial(MenuGuides::decodeEnter);
        SystemDefine::WriteTutorial(1);
        Preferences::I().SetInt("DetectiveTutorial_Step1", 1);
        Preferences::I().SetInt(maps::AppStart::KEY_LISTSHOWHANDTIP, 1);
        for (const maps::GuideConfig& step : maps::GuideManager::FindLargeSteps())
            step.FinishGuide();
        app->Start();
        Wait(1.5);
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

Comparison::Plan Resting(std::string name, std::function<void(Onlooker&)> open, double maxMillis) {
    const auto measure = [open](bool restless) {
        return [=](benchmark::State& state) {
            Onlooker onlooker;
            open(onlooker);
            onlooker.Settle(restless);
            onlooker.Measure(state);
        };
    };
    return {.name = "A second of " + name,
            .run = measure(false),
            .baseline = measure(true),
            .maxMillis = maxMillis,
            .timesItself = true,
            .baselineTimesItself = true,
            .repetitions = 3};
}

Comparison::Plan RestingPage(const char* name, int panelID, double maxMillis = 50) {
    const auto open = [panelID](Onlooker&) { UIMenuWindow::Find()->GotoTargetPanel(panelID); };
    return Resting(name, open, maxMillis);
}

Comparison::Plan RestingLevel(const char* mode, const char* asset, double maxMillis) {
    const auto open = [=](Onlooker& onlooker) { onlooker.Open(mode, asset); };
    return Resting(Concat(mode, " ", asset), open, maxMillis);
}

const Comparison resting[] = {
    Comparison(RestingPage("DecodeRect", PanelID::Decode)),
    Comparison(RestingPage("FixGameRect", PanelID::FixGame)),
    Comparison(RestingPage("DetectiveRect", PanelID::Detective)),
    Comparison(RestingPage("Detective2Rect", PanelID::Detective2)),
    Comparison(RestingPage("MuseumRect", PanelID::Museum, 400)), // its visitors walk about
    Comparison(RestingPage("FindHideRect", PanelID::FindHide)),
    Comparison(RestingPage("FindObjRect", PanelID::FindObj)),
    Comparison(RestingPage("DifferentRect", PanelID::Different)),
    Comparison(RestingPage("BigMapRect", PanelID::BigMap)),
    Comparison(RestingPage("FindCatRect", PanelID::FindCat)),
    Comparison(RestingPage("ChallengeRect", PanelID::Challenge)),
    Comparison(RestingPage("AIFindRect", PanelID::AIFind)),
    Comparison(RestingLevel("findobj", "02", 400)),
    Comparison(RestingLevel("maps", "1", 600)),
};

} // namespace
} // namespace vistrel
