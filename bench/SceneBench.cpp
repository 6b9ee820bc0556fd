/*
 * Measures the scene's machinery against the least that the same work could cost. BusyFrame runs a
 * frame full of components, tweens and waiting routines, and PlainVirtualCalls makes one virtual
 * call for each of them. Instantiate clones a parsed window template many times, and
 * AllocateBareNodes allocates as many nodes with nothing on them. The constants tie each pair
 * together, so a change to one of them alters both sides.
 */
#include "Bench.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Canvas.h"

namespace vistrel {
namespace {

constexpr int componentCount = 5000;
constexpr int tweenCount = 1000;
constexpr int routineCount = 1000;
constexpr int instanceCount = 1000;
constexpr int nodesPerTemplate = 60;

struct Counter : Component {
    void Update() override { ++count; }

    int count = 0;
};

Routine Doze() {
    // About 32 years, so the routine is still asleep in every measured frame and only the cost of
    // a waiting one counts.
    co_await Seconds{1e9};
}

void BusyFrame(benchmark::State& state) {
    BenchApp app;
    for (int i = 0; i < componentCount; ++i) {
        Counter& counter = Scene::Root().AddChild("Object").Add<Counter>();
        // The first 1000 objects get both a tween and a routine, the other 4000 only count. The
        // tween loops forever, or it would end after a while and the later frames would be
        // cheaper.
        if (i < tweenCount)
            tween::Move(counter.GetNode(), {100, 100}, 2).SetLoops(Forever, LoopType::Yoyo);
        if (i < routineCount)
            counter.StartRoutine(Doze());
    }
    for (auto _ : state)
        app.Frame();
}

void PlainVirtualCalls(benchmark::State& state) {
    std::vector<std::unique_ptr<Component>> counters;
    // One call for each component, tween and routine: 5000 + 1000 + 1000 = 7000.
    for (int i = 0; i < componentCount + tweenCount + routineCount; ++i)
        counters.push_back(std::make_unique<Counter>());
    for (auto _ : state) {
        // Lets the pointer escape, so that the compiler cannot assume what the counters are and
        // drop the calls.
        benchmark::DoNotOptimize(counters.data());
        for (const auto& counter : counters)
            counter->Update();
    }
}

// A window of rows, each with a picture, a text and a button.
std::string WindowTemplate() {
    const std::string row = R"({"name": "Row", "children": [{"name": "Icon", "Image": {}},
        {"name": "Title", "Label": {"text": "Title"}}, {"name": "Go", "Image": {}, "Button": {}}]})";
    // The root, Back, Frame and Rows make 4 nodes and each row makes 4 more, so (60 - 4) / 4 = 14
    // rows give exactly 60. If the template changes, this sum must change with it.
    return Concat(R"({"Image": {}, "children": [{"name": "Back", "Image": {}}, {"name": "Frame", "Image": {}},
        {"name": "Rows", "children": [)",
                  Join(std::vector((nodesPerTemplate - 4) / 4, row), ","), "]}]}");
}

void Instantiate(benchmark::State& state) {
    BenchApp app;
    const std::unique_ptr<Node> original = Templates::I().Parse(WindowTemplate(), "Window");
    Node& canvas = Canvas::Create().GetNode();
    for (auto _ : state) {
        for (int i = 0; i < instanceCount; ++i)
            original->Clone(canvas);
        // Clearing away and the frame after it are not timed, and each pass starts with an empty
        // canvas.
        state.PauseTiming();
        canvas.DestroyChildren();
        app.Frame();
        state.ResumeTiming();
    }
}

void AllocateBareNodes(benchmark::State& state) {
    std::vector<std::unique_ptr<Node>> nodes;
    for (auto _ : state) {
        // 1000 * 60 = 60000 nodes, as many as the clones have together.
        for (int i = 0; i < instanceCount * nodesPerTemplate; ++i)
            nodes.push_back(std::make_unique<Node>("Node"));
        state.PauseTiming();
        nodes.clear();
        state.ResumeTiming();
    }
}

const Comparison frame({.name = "Steps, tweens, routines",
                        .run = BusyFrame,
                        .baseline = PlainVirtualCalls,
                        .maxRatio = 4,
                        .maxMillis = 1});
const Comparison
    templates({.name = "1000 templates", .run = Instantiate, .baseline = AllocateBareNodes, .maxMillis = 100});

} // namespace
} // namespace vistrel
