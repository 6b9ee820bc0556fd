/*
 * Runs benchmarks in pairs, prints each beside its baseline, and returns 0 from main only if
 * something ran, nothing failed and no printed goal was missed. Comparison objects append their
 * plans to one shared list before main, which registers two benchmarks per plan and gives the
 * results to a Table. For a plan that reports only memory, the benchmark starts this program again
 * with an environment variable that names it. That copy registers just the one benchmark and
 * prints its megabytes, which the parent reads through a pipe.
 */
#include "Bench.h"

#include "engine/data/Files.h"
#include "engine/data/Settings.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/ui/DrawOrder.h"
#include "programs/Stages.h"

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <malloc.h>
#include <unistd.h>

namespace vistrel {
namespace {

// The least time for one repetition of a benchmark that does not time itself. Nine repetitions
// take at least 0.9 s a side, so 1.8 s a pair.
constexpr double secondsPerRepetition = 0.1;
constexpr std::string_view baselineSuffix = ":baseline";

std::vector<Comparison::Plan>& Plans() {
    // Built on first use, so it is ready for Comparison objects in other source files, whose order
    // of construction is unspecified.
    static std::vector<Comparison::Plan> plans;
    return plans;
}

// Set for the copy of this program that measures one benchmark's memory.
constexpr const char* childVariable = "VISTREL_BENCH_CHILD";

// What earlier benchmarks leave behind in the drivers and the heap would be counted too.
void RunInOwnProcess(benchmark::State& state, const std::string& name) {
    // The child inherits the variable through popen. It is unset straight afterwards because this
    // process asks for it too, in Finalize and BenchApp.
    setenv(childVariable, name.c_str(), true);
    // The path holds this process's id, since /proc/self would mean the shell that popen starts.
    FILE* child = popen(Concat("/proc/", getpid(), "/exe").c_str(), "r");
    unsetenv(childVariable);
    double megabytes = 0;
    // Reads the number that ReportMemory prints. Other text in front of it, such as a failure
    // message, makes the scan fail.
    if (!child || std::fscanf(child, "%lf", &megabytes) != 1)
        state.SkipWithError("its process reported no memory");
    if (child)
        pclose(child);
    // The result is the counter; this only gives the single iteration a nominal time. After
    // SkipWithError the loop runs no rounds.
    for (auto _ : state)
        state.SetIterationTime(1e-3);
    state.counters["MB"] = megabytes;
}

// Has each frame drawn before the next begins, as a real window would.
struct FrameFinisher : Component {
    void Update() override { FinishFrame(); }
};

std::string MakeTemporaryFolder() {
    // mkdtemp replaces the six X in place, so path itself ends up holding the final name.
    std::string path = std::filesystem::temp_directory_path() / "vistrel-bench-XXXXXX";
    return mkdtemp(path.data()) ? path : throw std::runtime_error("cannot make " + path);
}

void Register(const Comparison::Plan& plan, const std::string& name, std::function<void(benchmark::State&)> body,
              bool timesItself) {
    const char* childsName = std::getenv(childVariable);
    if (childsName && name != childsName)
        return;
    // Only the parent swaps the body. If the child did so too, it would start another child
    // instead of measuring, and so on without end.
    if (!childsName && plan.ReportsOnlyMemory())
        body = [name](benchmark::State& state) { RunInOwnProcess(state, name); };
    // One that fails must not cost the figures of the others.
    auto* added = benchmark::RegisterBenchmark(name.c_str(), [body](benchmark::State& state) {
        try {
            body(state);
        } catch (const std::exception& failure) {
            state.SkipWithError(failure.what());
        }
    });
    added->Unit(benchmark::kMillisecond)->Repetitions(plan.ReportsOnlyMemory() ? 1 : plan.repetitions);
    // A body that times itself runs one iteration per repetition, and what it gives to
    // SetIterationTime counts. The others iterate until the minimum time is filled.
    if (timesItself)
        added->Iterations(1)->UseManualTime();
    else
        (plan.byWallClock ? added->UseRealTime() : added->MeasureProcessCPUTime())->MinTime(secondsPerRepetition);
}

// Keeps the fastest repetition of each: whatever else the machine does can only add time.
class Table : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return true; }

    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            if (run.error_occurred) {
                std::printf("%s failed: %s\n", run.run_name.function_name.c_str(), run.error_message.c_str());
                allMet = false;
            } else if (run.run_type == Run::RT_Iteration) {
                // Manual times arrive as real time, so only process_time runs are read by
                // processor time. Aggregates over the repetitions are left out above: a standard
                // deviation would pass for the fastest run.
                const bool byWallClock = run.run_name.time_type != "process_time";
                const double time = byWallClock ? run.GetAdjustedRealTime() : run.GetAdjustedCPUTime();
                // try_emplace keeps a figure that is already there: after 5.2 and 4.9 ms, a
                // repetition of 5.0 ms leaves 4.9.
                double& fastest = millis.try_emplace(run.run_name.function_name, time).first->second;
                fastest = std::min(fastest, time);
                if (const auto memory = run.counters.find("MB"); memory != run.counters.end()) {
                    double& largest = megabytes[run.run_name.function_name];
                    largest = std::max(largest, memory->second.value);
                }
            }
        }
    }

    void Finalize() override {
        if (std::getenv(childVariable))
            return;
        std::printf("%-38s %10s %12s %8s   %s\n", "", "ms", "baseline ms", "ratio", "goal");
        // A row needs figures from both sides. The pattern "Sort$" picks "Sort" but not
        // "Sort:baseline", so it prints no row and judges no goal.
        for (const Comparison::Plan& plan : Plans())
            if (const auto baseline = millis.find(Concat(plan.name, baselineSuffix));
                baseline != millis.end() && millis.contains(plan.name))
                PrintRows(plan, millis[plan.name], baseline->second);
    }

    bool allMet = true;

private:
    struct Goal {
        double value;
        double limit;
        const char* unit;
    };

    void PrintRows(const Comparison::Plan& plan, double time, double baseline) {
        // For 3 ms against a baseline of 1.5 ms the values judged are 2 times, 3 ms and 1.5 ms
        // more.
        if (!plan.ReportsOnlyMemory())
            PrintRow(plan.name, time, baseline,
                     {{time / baseline, plan.maxRatio, " times"},
                      {time, plan.maxMillis, " ms"},
                      {time - baseline, plan.maxMillisOverBaseline, " ms more"}});
        // Memory gets a row under the plan's own name if it is all that is reported, otherwise a
        // second row below the times.
        if (plan.maxMegabytesOverBaseline > 0) {
            const double used = megabytes[plan.name];
            const double usedByBaseline = megabytes[Concat(plan.name, baselineSuffix)];
            PrintRow(plan.ReportsOnlyMemory() ? plan.name + ", in MB" : "  memory, in MB", used, usedByBaseline,
                     {{used - usedByBaseline, plan.maxMegabytesOverBaseline, " MB more"}});
        }
    }

    void PrintRow(const std::string& name, double measured, double baseline, std::initializer_list<Goal> goals) {
        std::vector<std::string> verdicts;
        for (const auto& [value, limit, unit] : goals)
            if (limit > 0) {
                // A value equal to its limit meets it. One miss turns allMet false for the rest of
                // the run, and with it the exit code.
                verdicts.push_back(Concat("at most ", limit, unit, value <= limit ? ": met" : ": MISSED"));
                allMet &= value <= limit;
            }
        std::printf("%-38s %10.3f %12.3f %8.2f   %s\n", name.c_str(), measured, baseline, measured / baseline,
                    Join(verdicts, ", ").c_str());
    }

    std::map<std::string, double> millis;
    std::map<std::string, double> megabytes; // the largest of the repetitions
};

} // namespace

Comparison::Comparison(Plan plan) {
    Plans().push_back(std::move(plan));
}

BenchApp::BenchApp(std::optional<Vec2> windowSize) : dataFolder(MakeTemporaryFolder()) {
    // The variables are set before the App exists, so that SDL and OpenAL Soft find them when they
    // initialise.
    setenv("SDL_VIDEODRIVER", "offscreen", true);
    setenv("ALSOFT_DRIVERS", "null", true);
    if (std::getenv(childVariable))
        setenv(rasteriserThreads, "0", true);
    app = std::make_unique<App>(
        AppOptions{.engine = {.dataFolder = dataFolder, .pixelSize = windowSize, .seed = 1, .headless = !windowSize}});
    Settings::I().Override("host.ntpServer", "");
    Settings::I().Override("popups.unasked", false);
    // Only for memory: in a timed run with a window, waiting for each frame to be drawn would add
    // to the figures.
    if (windowSize && std::getenv(childVariable))
        Scene::Root().AddChild("FrameFinisher").Add<FrameFinisher>();
}

BenchApp::~BenchApp() {
    // The app has to go before its folder does. Left to the member's own destruction, it would
    // outlive the folder.
    app.reset();
    files::Remove(dataFolder);
}

// Call it while the BenchApp is still alive, or the game's memory is no longer there to be
// counted.
void ReportMemory(benchmark::State& state) {
    if (Renderer::Exists())
        FinishFrame();
    // Gives freed heap pages back to the system, which would otherwise still count as resident.
    malloc_trim(0);
    double pages = 0;
    // The first number is the total size and the second the resident size. Reading both into one
    // variable keeps the second: 50,000 pages of 4096 bytes make 204.8 MB.
    std::ifstream("/proc/self/statm") >> pages >> pages;
    std::printf("%f\n", pages * sysconf(_SC_PAGESIZE) / 1e6);
    for (auto _ : state)
        state.SetIterationTime(1e-3);
}

Comparison::Plan MemoryPlan(std::string name, std::function<void(benchmark::State&)> run,
                            std::function<void(benchmark::State&)> baseline, double maxMegabytesOverBaseline) {
    return {.name = std::move(name),
            .run = std::move(run),
            .baseline = std::move(baseline),
            .maxMegabytesOverBaseline = maxMegabytesOverBaseline,
            .timesItself = true,
            .baselineTimesItself = true};
}

double SecondsOf(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The work is already done when this is called. The plan has to set timesItself for that side, or
// the seconds given here are ignored.
void ReportSeconds(benchmark::State& state, double seconds) {
    for (auto _ : state)
        state.SetIterationTime(seconds);
}

void FillDrawList(DrawList& list) {
    list.Reset(Screen::I().pixelSize);
    DrawOrder::I().Draw(list);
}

} // namespace vistrel

// An argument picks the benchmarks whose name matches it.
int main(int argc, char** argv) {
    using namespace vistrel;
    // Shuffled, so that a busy moment of the machine does not fall on one side of a comparison.
    std::string shuffle = "--benchmark_enable_random_interleaving=true";
    // The command line is not passed on to the library, so its first argument can only be a
    // pattern, never an option.
    char* options[] = {argv[0], shuffle.data()};
    int optionCount = std::size(options);
    benchmark::Initialize(&optionCount, options);

    for (const Comparison::Plan& plan : Plans()) {
        Register(plan, plan.name, plan.run, plan.timesItself);
        Register(plan, Concat(plan.name, baselineSuffix), plan.baseline, plan.baselineTimesItself);
    }
    Table table;
    // "." matches every registered name; in a child that is just the one. A pattern that matches
    // nothing gives a count of 0 and so exit code 1.
    const size_t count = benchmark::RunSpecifiedBenchmarks(&table, argc > 1 ? argv[1] : ".");
    return count > 0 && table.allMet ? 0 : 1;
}
