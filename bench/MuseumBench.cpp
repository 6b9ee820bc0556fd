#include "Bench.h"
#include "Watcher.h"

#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "engine/data/SaveStore.h"
#include "engine/script/Pilot.h"
#include "modes/museum/MuseumCommands.h"
#include "modes/museum/page/MuseumRect.h"
#include "shell/menu/MenuGuides.h"
#include "shell/menu/UIMenuWindow.h"

namespace vistrel {
namespace {

// At the menu, with every floor of the museum open and furnished.
class Curator : public BenchApp, public Pilot {
public:
    explicit Curator(std::optional<Vec2> windowSize = {}) : BenchApp(windowSize) {
        SaveStore::I().waitsForDisk = false; // as in a window
        SystemDefine::WriteTutorial(MenuGuides::decodeEnter);
        app->Start();
        Wait(1.5);
        museum::FurnishMuseum(Floors());
    }

    static int Floors() { return static_cast<int>(ConfigurationManager::I().webMuseumConfig.size()); }

    void Enter() {
        UIMenuWindow::Find()->GotoTargetPanel(PanelID::Museum);
        WaitFor("Floor_1");
        Frames();
    }

    // Until every stand has its visitors and its coins.
    void LetItFill() {
        Enter();
        museum::MuseumRect::I()->MoveToTargetSite(Floors() - 1);
        Wait(60);
    }

    Watcher& watcher = Scene::Root().AddChild("Watcher").Add<Watcher>();
};

void MenuFrame(benchmark::State& state) {
    Curator curator;
    for (auto _ : state)
        curator.Frame();
}

void MuseumFrame(benchmark::State& state) {
    Curator curator;
    curator.LetItFill();
    for (auto _ : state)
        curator.Frame();
}

// Without a screen the loading window's wait passes in no time.
void Opening(benchmark::State& state) {
    Curator curator;
    const auto start = std::chrono::steady_clock::now();
    curator.Enter();
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    for (auto _ : state)
        state.SetIterationTime(taken.count());
}

// Ten seconds hold ten saves.
void LongestFrame(benchmark::State& state) {
    Curator curator;
    curator.LetItFill();
    curator.watcher.Reset();
    curator.Wait(10);
    for (auto _ : state)
        state.SetIterationTime(curator.watcher.longestSeconds);
}

// With a window, so that textures count, and after every floor has been looked at.
void Memory(benchmark::State& state, bool inMuseum) {
    Curator curator(Vec2{270, 480});
    if (inMuseum) {
        curator.Enter();
        for (int floor = 1; floor <= Curator::Floors(); ++floor) {
            museum::MuseumRect::I()->MoveToTargetSite(floor);
            curator.Wait(1);
        }
    }
    ReportMemory(state);
}

const Comparison frame({.name = "The full museum's frame", .run = MuseumFrame, .baseline = MenuFrame, .maxMillis = 2});
const Comparison opening({.name = "The full museum's opening",
                          .run = Opening,
                          .baseline = MenuFrame,
                          .maxMillis = 300,
                          .timesItself = true});
const Comparison longest({.name = "Longest frame of the museum",
                          .run = LongestFrame,
                          .baseline = MuseumFrame,
                          .maxMillis = 16,
                          .timesItself = true});
const Comparison memory({.name = "The full museum's memory",
                         .run = [](benchmark::State& state) { Memory(state, true); },
                         .baseline = [](benchmark::State& state) { Memory(state, false); },
                         .maxMegabytesOverBaseline = 60,
                         .timesItself = true,
                         .baselineTimesItself = true,
                         .repetitions = 2});

} // namespace
} // namespace vistrel
