#include "StartedBench.h"

#include "engine/data/Preferences.h"
#include "engine/draw/DrawList.h"
#include "modes/maps/ai/AIMapModule.h"
#include "modes/maps/cats/MapModule.h"
#include "modes/maps/search/SearchCommands.h"
#include "modes/maps/shell/MapRects.h"

namespace vistrel::maps {
namespace {

using enum SubGameType;

// At the list of a mode, past all lessons.
class Seeker : public StartedBench {
public:
    explicit Seeker(SubGameType mode) {
        for (const char* step : {"AIPinch", "AITouch", "BWPinch", "BWTouch"})
            Preferences::I().SetInt(step, 1);
        OpenMapList(mode);
        Wait(1);
    }

    MapModule& EnterCats() {
        MapModule::I().BW_LoadMap("bw1");
        std::ignore = RunUntil([] { return MapModule::I().IsReady(); });
        return MapModule::I();
    }
};

// The frame and its draw list: all but the rasteriser. In the map, it is zoomed out.
template <bool inMap> void DrawnFrame(benchmark::State& state) {
    Seeker seeker(BlackWhite);
    if (inMap) {
        MapModule& mode = seeker.EnterCats();
        mode.SetCameraSize(mode.ZoomMax());
        mode.CameraPosLimit({}, false);
    }
    DrawList list;
    for (auto _ : state) {
        seeker.Frame();
        FillDrawList(list);
    }
}

// The three frames of a tap, the last of which finds and saves.
void FindingACat(benchmark::State& state) {
    constexpr int cats = 40;
    Seeker seeker(BlackWhite);
    MapModule& mode = seeker.EnterCats();
    double taken = 0;
    while (mode.FindCount() < cats) {
        taken += SecondsOf([&] { FindTargets(seeker, mode, 1); });
        seeker.Wait(1);
    }
    ReportSeconds(state, taken / cats);
}

// From the tap until the map stands behind the loading panel, whose bar then runs for its fixed time.
template <SubGameType type> void Opening(benchmark::State& state) {
    Seeker seeker(type);
    ReportSeconds(state, SecondsOf([&] {
                      type == AI ? AIMapModule::I().EnterMap(0) : MapModule::I().BW_LoadMap("bw1");
                      if (!seeker.RunUntil([] { return AppStart::I().ModuleConfig.Root->ChildCount() > 0; }))
                          state.SkipWithError("the map did not open");
                  }));
}

Comparison::Plan Timed(std::string name, void (*run)(benchmark::State&), double maxMillis) {
    return {.name = std::move(name),
            .run = run,
            .baseline = DrawnFrame<false>,
            .maxMillis = maxMillis,
            .timesItself = true,
            .repetitions = 3};
}

const Comparison frame({.name = "CatsFrame", .run = DrawnFrame<true>, .baseline = DrawnFrame<false>, .maxMillis = 2});
const Comparison finding(Timed("CatsFind", FindingACat, 4));
const Comparison catsOpening(Timed("CatsOpen", Opening<BlackWhite>, 500));
const Comparison aiOpening(Timed("AIMapOpen", Opening<AI>, 500));

} // namespace
} // namespace vistrel::maps
