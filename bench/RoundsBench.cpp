// Going round all modes again and again must leave the memory where the first rounds have brought it.

#include "Bench.h"
#include "app/devtools/GameScript.h"
#include "engine/data/Files.h"

namespace vistrel {
namespace {

// Without a window, where a picture's pixels stay with its texture and so count as well.
template <int rounds> void GoRound(benchmark::State& state) {
    BenchApp app;
    app.app->Start();
    GameScript script(app.dataFolder, {});
    script.WaitForStart();
    for (int round = 0; round < rounds; ++round)
        script.PlayFile(Folders::I().content + "/../../tests/plays/round.play");
    ReportMemory(state);
}

const Comparison rounds(MemoryPlan("20 rounds of all modes against 2", GoRound<20>, GoRound<2>, 5));

} // namespace
} // namespace vistrel
