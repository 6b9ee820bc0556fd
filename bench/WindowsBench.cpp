#include "Bench.h"
#include "engine/scene/Templates.h"
#include "windows/UICenterMasterManager.h"

namespace vistrel {
namespace {

// From the call to the end of its first frame.
void ShowPopup(benchmark::State& state) {
    BenchApp app;
    for (auto _ : state) {
        OpenSampleWindow(WindowID_Confirm);
        app.Frame();
        UICenterMasterManager::I().HideWindowDirectly(WindowID_Confirm);
    }
}

void CloneItsTemplate(benchmark::State& state) {
    BenchApp app;
    Node& root = UICenterMasterManager::I().UITopWidowRoot();
    for (auto _ : state) {
        Node& node = Templates::I().Instantiate("UIPrefab/UIConfirmWindow", root);
        app.Frame();
        node.Destroy();
    }
}

const Comparison showing({.name = "Show a window", .run = ShowPopup, .baseline = CloneItsTemplate, .maxMillis = 5});

} // namespace
} // namespace vistrel
