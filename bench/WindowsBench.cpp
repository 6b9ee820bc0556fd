#include "StartedBench.h"
#include "engine/base/Workers.h"
#include "engine/data/SaveStore.h"
#include "engine/draw/DrawList.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

#include <chrono>
#include <list>

namespace vistrel {
namespace {

using Clock = std::chrono::steady_clock;

class Menu : StartedBench {
public:
    Menu() { DrawFrame(); }

    // The seconds from the call to the triangles of its first frame, which is when texts are laid out.
    double Show(WindowID id) {
        const auto start = Clock::now();
        {
            const SaveStore::Batch frame; // as for whatever a player opens
            OpenSampleWindow(id);
        }
        const auto opened = Clock::now();
        Workers::I().WaitUntilIdle(); // which only a frame without a window does
        const auto resumed = Clock::now();
        DrawFrame();
        const std::chrono::duration<double> seconds = opened - start + (Clock::now() - resumed);
        UICenterMasterManager::I().HideWindowDirectly(id);
        return seconds.count();
    }

private:
    void DrawFrame() {
        Frame();
        FillDrawList(list);
    }

    DrawList list;
};

// Reads its template, pictures and glyphs too.
void ShowFirst(benchmark::State& state, WindowID id) {
    Menu menu;
    for (auto _ : state)
        state.SetIterationTime(menu.Show(id));
}

void ShowAgain(benchmark::State& state, WindowID id) {
    Menu menu;
    menu.Show(id);
    for (auto _ : state)
        state.SetIterationTime(menu.Show(id));
}

// These build their whole level as they are shown, which may take one frame.
double GoalMillis(WindowID id) {
    constexpr WindowID timedLevels[] = {WindowID_LimitTimeMode, WindowID_LimitShellTimeMode,
                                        WindowID_LimitTimePipelining};
    return std::ranges::count(timedLevels, id) > 0 ? 16 : 5;
}

// The menu and the level have benchmarks of their own.
const std::list<Comparison> showings = [] {
    std::list<Comparison> comparisons;
    RegisterRooms();
    for (const WindowRow& row : WindowTable::I().Rows())
        if (row.id != WindowID_Menu && row.id != WindowID_SixthMode)
            comparisons.emplace_back(
                Comparison::Plan{.name = Concat("Show ", row.name.substr(0, 23)),
                                 .run = [id = row.id](benchmark::State& state) { ShowFirst(state, id); },
                                 .baseline = [id = row.id](benchmark::State& state) { ShowAgain(state, id); },
                                 .maxMillis = GoalMillis(row.id),
                                 .timesItself = true,
                                 .baselineTimesItself = true,
                                 .repetitions = 3});
    Singles::DropAll();
    return comparisons;
}();

} // namespace
} // namespace vistrel
