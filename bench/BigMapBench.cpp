#include "StartedBench.h"

#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "engine/input/Input.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/puzzle/bigmap/UIBigMapModeWindow.h"

namespace vistrel {
namespace {

// At the menu. The first map is passed, so that no cloud hides any of it.
class Explorer : public StartedBench {
public:
    explicit Explorer(std::optional<Vec2> windowSize = {}) : StartedBench(windowSize) {
        SystemDefine::WriteTutorial(UIBigMapModeWindow::firstMapGuide);
        ConfigurationManager::I().levelInfos_BigMap.infos.front()->passLevel = true;
    }

    void Open() {
        const ScriptVocabulary::Mode& mode = ScriptVocabulary::I().modes.at("bigmap");
        mode.open(ConfigurationManager::I().bigMapConfig.front().assetName);
        if (!RunUntil(mode.isInPlay))
            throw std::runtime_error("the map did not come into play");
    }
};

void MenuFrame(benchmark::State& state) {
    Explorer explorer;
    for (auto _ : state)
        explorer.Frame();
}

// A finger circles on the overview, where the most is in sight.
void Panning(benchmark::State& state) {
    Explorer explorer;
    explorer.Open();
    const Vec2 middle = Pilot::MiddlePixel(explorer.WaitFor("mainImageView"));
    Input::I().FeedPress(0, middle);
    float angle = 0;
    for (auto _ : state) {
        angle += 0.05f;
        Input::I().FeedMove(0, middle + Vec2{std::cos(angle) - 1, std::sin(angle)} * 200);
        explorer.Frame();
    }
}

// Without a screen the loading window's wait passes in no time.
void Opening(benchmark::State& state) {
    Explorer explorer;
    ReportSeconds(state, SecondsOf([&] { explorer.Open(); }));
}

// With a window, so that textures count, and after every area has been looked at.
void Memory(benchmark::State& state, bool onMap) {
    Explorer explorer(Vec2{270, 480});
    if (onMap) {
        explorer.Open();
        for (const Vec2 way : {Vec2{0, -700}, {0, -700}, {0, -700}, {-540, 0}, {-540, 0}, {0, 700}, {0, 700}})
            explorer.Drag(explorer.WaitFor("mainImageView"), way);
    }
    ReportMemory(state);
}

const Comparison
    panning({.name = "Panning the classic big map", .run = Panning, .baseline = MenuFrame, .maxMillis = 4});
const Comparison opening({.name = "The classic big map's opening",
                          .run = Opening,
                          .baseline = MenuFrame,
                          .maxMillis = 500,
                          .timesItself = true});
const Comparison memory(MemoryPlan(
    "The classic big map's memory", [](benchmark::State& state) { Memory(state, true); },
    [](benchmark::State& state) { Memory(state, false); }, 120));

} // namespace
} // namespace vistrel
