/*
 * Times 10000 rounds of setting and laying out the same wrapped text on one label against as many
 * plain copies of that string; 5 ms for all rounds leave half a microsecond for each.
 */
#include "Bench.h"
#include "engine/scene/Scene.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Label.h"

namespace vistrel {
namespace {

constexpr int layoutCount = 10'000;
constexpr const char* fortyCharacters = "9 of 12 found, 2 more for the third star";

Label& MakeLabel() {
    Node& node = Scene::Root().AddChild("Label");
    node.SetSize({500, 120});
    Label& label = node.Add<Label>();
    label.style.wrap = true;
    label.SetText(fortyCharacters);
    // Laid out once before the timing, so that the loop meets a text it has had before.
    label.Layout();
    return label;
}

// The text is set each time, as a window does that refreshes itself in every frame.
void LayOutFromCache(benchmark::State& state) {
    BenchApp app;
    Label& label = MakeLabel();
    for (auto _ : state)
        for (int i = 0; i < layoutCount; ++i) {
            label.SetText(fortyCharacters);
            benchmark::DoNotOptimize(label.Layout().Glyphs().data());
        }
}

void CopyTheText(benchmark::State& state) {
    for (auto _ : state)
        for (int i = 0; i < layoutCount; ++i) {
            // Forty characters do not fit the buffer inside a string in the common standard
            // libraries, so each copy allocates.
            std::string copy = fortyCharacters;
            benchmark::DoNotOptimize(copy);
        }
}

const Comparison
    labels({.name = "10000 cached label layouts", .run = LayOutFromCache, .baseline = CopyTheText, .maxMillis = 5});

} // namespace
} // namespace vistrel
