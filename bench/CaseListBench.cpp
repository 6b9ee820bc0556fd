/*
 * Measures the list of cases in three ways: the time until it is complete, its longest single
 * frame, and the memory it adds to the menu. The two timed plans share one template and a baseline
 * that only reads and decodes the preview pictures. The memory plan runs the same function with
 * and without a visit to the list, each in a process of its own.
 */
#include "Bench.h"

#include "core/base/SystemDefine.h"
#include "engine/base/Workers.h"
#include "engine/io/Resources.h"
#include "engine/script/Pilot.h"
#include "engine/ui/ScrollView.h"
#include "modes/cases/module/BuildConfig.h"
#include "modes/cases/module/DetectiveGameModeMiddleWare.h"
#include "shell/menu/MenuGuides.h"

#include <chrono>

namespace vistrel::cases {
namespace {

void StartAtMenu(BenchApp& app) {
    SystemDefine::WriteTutorial(MenuGuides::decodeEnter);
    app.app->Start();
    Pilot().Wait(1);
}

// From the switch of the panel until every picture is there: all of that time, or only its longest frame.
template <bool longestFrame> void OpenList(benchmark::State& state) {
    using Steady = std::chrono::steady_clock;
    BenchApp app;
    StartAtMenu(app);
    for (auto _ : state) {
        std::chrono::duration<double> measured{};
        // The clock starts before the switch, so the first frame's time includes it.
        auto start = Steady::now();
        Bridge::ReturnToMenu();
        do {
            app.Frame();
            const std::chrono::duration<double> frame = Steady::now() - start;
            // Frames of 10, 30 and 12 ms give 52 ms for the whole opening, or 30 ms for the
            // longest frame.
            measured = longestFrame ? std::max(measured, frame) : measured + frame;
            // Runs between reading the clock and restarting it, so this wait is not measured.
            if (longestFrame)
                Workers::I().WaitUntilIdle(); // which only a frame without a window does
            start = Steady::now();
        } while (!Pilot::Find("DetectiveRect") || Pilot::Find("DetectiveRect/LoadCover"));
        state.SetIterationTime(measured.count());
    }
}

void OnlyDecodePreviews(benchmark::State& state) {
    BenchApp app;
    StartAtMenu(app);
    for (auto _ : state)
        for (const int resIndex : BuildConfig::Data::I().ResList)
            benchmark::DoNotOptimize(
                Pixels::Decode(Resources::I().Read(PathConstant::GetGameLvPath(resIndex) + "/preview").value()));
}

// After the whole list has been on the screen.
void Memory(benchmark::State& state, bool inList) {
    BenchApp app(Vec2{270, 480});
    StartAtMenu(app);
    if (Pilot pilot; inList) {
        Bridge::ReturnToMenu();
        ScrollView& list = *pilot.WaitFor("home_list/Scroll View").Get<ScrollView>();
        pilot.WaitUntilGone("DetectiveRect/LoadCover");
        // Steps of an eighth are exact in binary, so the loop reaches 0 itself: nine places with
        // three frames each.
        for (float place = 1; place >= 0; place -= 0.125f) {
            list.SetNormalizedPosition({0, place});
            pilot.Frames(3);
        }
    }
    ReportMemory(state);
}

// The baseline does not time itself, so it is measured in processor time while the opening goes by
// the wall clock. The goal looks at the opening alone.
const Comparison opening({.name = "CaseListOpen",
                          .run = OpenList<false>,
                          .baseline = OnlyDecodePreviews,
                          .maxMillis = 500,
                          .timesItself = true});
const Comparison smoothness({.name = "CaseListFrame",
                             .run = OpenList<true>,
                             .baseline = OnlyDecodePreviews,
                             .maxMillis = 16,
                             .timesItself = true});
const Comparison memory(MemoryPlan(
    "CaseListMemory", [](benchmark::State& state) { Memory(state, true); },
    [](benchmark::State& state) { Memory(state, false); }, 60));

} // namespace
} // namespace vistrel::cases
