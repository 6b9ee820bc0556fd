#include "Bench.h"
#include "engine/data/Files.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace vistrel {
namespace {

// The programs leave at once after their first frame. They draw off the screen, so that no desktop is needed.
void RunProgram(benchmark::State& state, std::string_view name) {
    const BenchApp app;
    std::string program = Concat(Folders::I().program, "/", name);
    std::string dataFolder = app.dataFolder;
    char* const arguments[] = {program.data(), dataFolder.data(), nullptr};
    setenv("SDL_VIDEODRIVER", "offscreen", true);
    for (auto _ : state) {
        pid_t process = 0;
        int status = 0;
        if (posix_spawn(&process, program.c_str(), nullptr, nullptr, arguments, environ) != 0 ||
            waitpid(process, &status, 0) != process || status != 0) {
            state.SkipWithError("the program did not reach its first frame");
            break;
        }
    }
    unsetenv("SDL_VIDEODRIVER");
}

const Comparison start({.name = "Start to first frame",
                        .run = [](benchmark::State& state) { RunProgram(state, "first-frame"); },
                        .baseline = [](benchmark::State& state) { RunProgram(state, "bare-window"); },
                        .maxMillisOverBaseline = 300,
                        .byWallClock = true});

} // namespace
} // namespace vistrel
