#pragma once

// Each benchmark is measured beside a baseline, so that the figures mean something on any machine. To add one, put a
// file into this folder:
//
//     void SortScores(benchmark::State& state) {
//         BenchApp app;
//         for (auto _ : state)
//             ...
//     }
//     const Comparison sorting({.name = "Sort", .run = SortScores, .baseline = SortPlainNumbers, .maxRatio = 2});
//
// Where the game is to be at its menu, a StartedBench takes the place of the BenchApp.

#include "app/App.h"

#include <benchmark/benchmark.h>

namespace vistrel {

class DrawList;

// Joins the run by being constructed. The times are those of one iteration, in processor time of all threads.
class Comparison {
public:
    struct Plan {
        std::string name;
        std::function<void(benchmark::State&)> run;
        std::function<void(benchmark::State&)> baseline;
        // The goals; 0 is none.
        double maxRatio = 0;
        double maxMillis = 0;
        double maxMillisOverBaseline = 0;
        bool byWallClock = false; // for work that waits, or that another process does
        // For a pair that both set state.counters["MB"].
        double maxMegabytesOverBaseline = 0;
        bool timesItself = false; // `run` has one iteration, whose time it gives to SetIterationTime
        bool baselineTimesItself = false;
        int repetitions = 9; // of which the fastest counts

        // Both end with ReportMemory. Each then runs once, in a process of its own.
        bool ReportsOnlyMemory() const { return maxMegabytesOverBaseline > 0 && timesItself; }
    };

    explicit Comparison(Plan plan);
};

// A headless game that has not been started, with a data folder of its own.
class BenchApp {
public:
    // With a size it has a window, on a driver that needs no desktop.
    explicit BenchApp(std::optional<Vec2> windowSize = {});
    ~BenchApp();

    void Frame() { app->engine.Frame(); }

    const std::string dataFolder;
    std::unique_ptr<App> app;
};

// Memory is measured with this variable at 0. With threads, the software rasteriser keeps a pool of old frames, whose
// size is a matter of chance, and with them textures that the game has freed.
constexpr const char* rasteriserThreads = "LP_NUM_THREADS";

// For a goal in megabytes: reports what the process holds now. The game needs a window for textures to count.
void ReportMemory(benchmark::State& state);
// For two that end with ReportMemory.
Comparison::Plan MemoryPlan(std::string name, std::function<void(benchmark::State&)> run,
                            std::function<void(benchmark::State&)> baseline, double maxMegabytesOverBaseline);

// By the wall clock.
double SecondsOf(const std::function<void()>& work);
// For one that times itself.
void ReportSeconds(benchmark::State& state, double seconds);

// Makes the triangles of the screen, as a game with a window does: all of the drawing but the rasteriser.
void FillDrawList(DrawList& list);

} // namespace vistrel
