#include "Bench.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Screen.h"
#include "engine/script/Pilot.h"
#include "engine/ui/DrawOrder.h"
#include "shell/windows/UICenterMasterManager.h"

#include <chrono>
#include <list>

namespace vistrel {
namespace {

// The started game, at its menu.
class Menu : BenchApp {
public:
    Menu() {
        app->Start();
        Pilot().Wait(1);
        DrawFrame();
    }

    // From the call to the triangles of its first frame, which is when texts are laid out.
    void Show(WindowID id) {
        OpenSampleWindow(id);
        DrawFrame();
        UICenterMasterManager::I().HideWindowDirectly(id);
    }

private:
    void DrawFrame() {
        Frame();
        list.Reset(Screen::I().pixelSize);
        DrawOrder::I().Draw(list);
    }

    DrawList list;
};

// Reads its template, pictures and glyphs too.
void ShowFirst(benchmark::State& state, WindowID id) {
    Menu menu;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        menu.Show(id);
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
}

void ShowAgain(benchmark::State& state, WindowID id) {
    Menu menu;
    menu.Show(id);
    for (auto _ : state)
        menu.Show(id);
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
                                 .maxMillis = 5,
                                 .timesItself = true,
                                 .repetitions = 3});
    Singles::DropAll();
    return comparisons;
}();

} // namespace
} // namespace vistrel
