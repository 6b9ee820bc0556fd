#include "Bench.h"

#include "engine/base/Strings.h"
#include "engine/io/Resources.h"
#include "engine/script/Pilot.h"
#include "modes/cases/module/BuildConfig.h"
#include "modes/cases/module/DetectiveGameModeMiddleWare.h"

#include <chrono>

namespace vistrel::cases {
namespace {

constexpr int caseCount = 43;

// Starts the game with a full catalogue, in which the cases that exist come round again.
void StartWithFullList(BenchApp& app) {
    app.app->Start();
    for (int frame = 0; frame < 60; ++frame)
        app.Frame();
    std::vector<std::string> rows;
    for (int row = 0; row < caseCount; ++row)
        rows.push_back(
            Concat(R"({"resource": )", BuildConfig::GetResList()[row % BuildConfig::GetResListCount()].resource, "}"));
    Resources::I().Override(BuildConfig::tablePath, Concat("[", Join(rows, ","), "]"));
    BuildConfig::Replace(std::make_unique<BuildConfig>());
}

// From the switch of the panel until every picture is there: all of that time, or only its longest frame.
template <bool longestFrame> void OpenList(benchmark::State& state) {
    using Steady = std::chrono::steady_clock;
    BenchApp app;
    StartWithFullList(app);
    for (auto _ : state) {
        std::chrono::duration<double> measured{};
        auto start = Steady::now();
        Bridge::ReturnToMenu();
        do {
            app.Frame();
            const std::chrono::duration<double> frame = Steady::now() - start;
            measured = longestFrame ? std::max(measured, frame) : measured + frame;
            start = Steady::now();
        } while (!Pilot::Find("DetectiveRect") || Pilot::Find("DetectiveRect/LoadCover"));
        state.SetIterationTime(measured.count());
    }
}

void OnlyDecodePreviews(benchmark::State& state) {
    BenchApp app;
    StartWithFullList(app);
    for (auto _ : state)
        for (const CaseEntry& entry : BuildConfig::GetResList())
            benchmark::DoNotOptimize(Pixels::Decode(Resources::I().Read(entry.File("preview")).value()));
}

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

} // namespace
} // namespace vistrel::cases
