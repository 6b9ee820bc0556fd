// From the start of a process to the main menu on the screen, at a player's very first start, and the most memory that
// it has held once the menu has settled. The baseline is an empty window. Both draw off the screen, so that no desktop
// is needed. The same programs tell how much more memory an open level holds than the menu.

#include "Bench.h"
#include "engine/data/Files.h"

#include <csignal>
#include <fcntl.h>
#include <fstream>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace vistrel {
namespace {

// The programs stop themselves at the moments to be measured. False when one has ended instead.
bool Stops(pid_t process) {
    int status = 0;
    return waitpid(process, &status, WUNTRACED) == process && WIFSTOPPED(status);
}

constexpr std::string_view peakMemory = "VmHWM:";
constexpr std::string_view heldMemory = "VmRSS:";

double ResidentMegabytes(pid_t process, std::string_view measure) {
    std::ifstream status(Concat("/proc/", process, "/status"));
    double kibibytes = 0;
    for (std::string word; status >> word;)
        if (word == measure)
            status >> kibibytes;
    return kibibytes * 1024 / 1e6;
}

void RunProgram(benchmark::State& state, std::string_view name, std::string_view measure = peakMemory,
                std::string level = {}) {
    const BenchApp app;
    std::string program = Concat(Folders::I().program, "/", name);
    std::string dataFolder = app.dataFolder + "/player";
    char* const arguments[] = {program.data(), dataFolder.data(), level.empty() ? nullptr : level.data(), nullptr};
    setenv("SDL_VIDEODRIVER", "offscreen", true);
    if (measure == heldMemory)
        setenv(rasteriserThreads, "0", true);
    // A machine without a sound card has much to say about that.
    posix_spawn_file_actions_t quiet;
    posix_spawn_file_actions_init(&quiet);
    posix_spawn_file_actions_addopen(&quiet, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
    for (auto _ : state) {
        pid_t process = 0;
        const bool drawn =
            posix_spawn(&process, program.c_str(), &quiet, nullptr, arguments, environ) == 0 && Stops(process);
        state.PauseTiming();
        if (!drawn || kill(process, SIGCONT) != 0 || !Stops(process)) {
            state.SkipWithError("the program ended before it was measured");
            break;
        }
        state.counters["MB"] = ResidentMegabytes(process, measure);
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
        files::Remove(dataFolder);
        state.ResumeTiming();
    }
    posix_spawn_file_actions_destroy(&quiet);
    unsetenv("SDL_VIDEODRIVER");
    unsetenv(rasteriserThreads);
}

const Comparison start({.name = "Start to menu",
                        .run = [](benchmark::State& state) { RunProgram(state, "to-menu"); },
                        .baseline = [](benchmark::State& state) { RunProgram(state, "bare-window"); },
                        .maxMillis = 1000,
                        .maxMillisOverBaseline = 300,
                        .byWallClock = true,
                        .maxMegabytesOverBaseline = 100});
const Comparison level({.name = "A level's memory",
                        .run = [](benchmark::State& state) { RunProgram(state, "to-menu", heldMemory, "6"); },
                        .baseline = [](benchmark::State& state) { RunProgram(state, "to-menu", heldMemory); },
                        .byWallClock = true,
                        .maxMegabytesOverBaseline = 80,
                        .repetitions = 3});

} // namespace
} // namespace vistrel
