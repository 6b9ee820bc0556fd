#include "engine/io/Resources.h"
#include "engine/scene/Templates.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

std::string trace;

class Probe : public Component {
public:
    std::string mark = "?";
    Action onUpdate;

    template <class F> friend void Describe(F& f, Probe& r) { f("mark", r.mark); }

private:
    void Wake() override { trace += mark + ".wake "; }
    void OnEnable() override { trace += mark + ".on "; }
    void Start() override { trace += mark + ".start "; }
    void Update() override {
        trace += mark + ".update ";
        Invoke(onUpdate);
    }
    void OnDisable() override { trace += mark + ".off "; }
    void OnDestroy() override { trace += mark + ".gone "; }
};

struct NeedsChild : Component {
    void Wake() override { Child<Probe>("Container/close"); }
    void Update() override { trace += "ran"; }
};

struct SceneTest : GameTest {
    SceneTest() {
        trace.clear();
        Templates::I().Register<Probe>("Probe");
        Templates::I().Register<NeedsChild>("NeedsChild");
    }

    static std::string TakeTrace() { return std::exchange(trace, {}); }
};

TEST_F(SceneTest, ComponentsLiveInOrder) {
    Node& root = Make(R"({"Probe": {"mark": "a"}, "children": [
        {"name": "b", "Probe": {"mark": "b"}}, {"name": "c", "active": false, "Probe": {"mark": "c"}}]})");
    EXPECT_EQ(TakeTrace(), "a.wake a.on b.wake b.on ");
    Frames();
    EXPECT_EQ(TakeTrace(), "a.start b.start a.update b.update ");

    const Ref<Probe> probe = root.Child<Probe>("b");
    root.Destroy();
    EXPECT_TRUE(probe);
    Frames();
    EXPECT_EQ(TakeTrace(), "a.update b.update a.off b.off a.gone b.gone ");
    EXPECT_FALSE(probe);
    EXPECT_THROW(*probe, std::logic_error);

    for (const bool childFirst : {true, false}) {
        Node& parent = Make(R"({"Probe": {"mark": "a"}, "children": [{"name": "b", "Probe": {"mark": "b"}}]})");
        Node& child = *parent.Child("b");
        TakeTrace();
        for (Node* node : {childFirst ? &child : &parent, childFirst ? &parent : &child})
            node->Destroy();
        Frames();
        const std::string ended = TakeTrace();
        for (const char* step : {"a.off", "b.off", "a.gone", "b.gone"})
            EXPECT_NE(ended.find(step), ended.npos) << step;
    }
}

TEST_F(SceneTest, AStepMayThrowOrDestroyAnythingAndTheFrameGoesOn) {
    Node& root = Make(R"({"children": [{"name": "a", "Probe": {"mark": "a"}},
        {"name": "b", "Probe": {"mark": "b"}}, {"name": "c", "Probe": {"mark": "c"}}]})");
    Frames();
    TakeTrace();
    root.Child<Probe>("a")->onUpdate = [&] {
        root.Child("b")->DestroyNow();
        root.Child("a")->Destroy();
        throw std::runtime_error("broken step");
    };
    ExpectError("broken step (in Test/a)");
    Frames(2);
    EXPECT_EQ(TakeTrace(), "a.update b.off b.gone c.update a.off a.gone c.update ");
}

TEST_F(SceneTest, RectanglesFollowAnchorsAndKeepTheirPlaceWhenAsked) {
    Node& root = Make(R"({"size": [1000, 800], "children": [
        {"name": "bar", "anchor": "top-stretch", "inset": [10, 0, 30, 0], "size": [0, 100], "pos": [0, -20]},
        {"name": "turned", "rotation": 90, "scale": 2, "pos": [100, 0]}]})");
    Node& bar = *root.Child("bar");
    EXPECT_EQ(bar.WorldBounds(), (Rect{{-490, 280}, {470, 380}}));
    root.SetWidth(500);
    EXPECT_EQ(bar.WorldBounds(), (Rect{{-240, 280}, {220, 380}}));

    bar.SetPivot({0.1f, 0.2f});
    const Rect shifted = bar.WorldBounds();
    bar.SetParent(*root.Child("turned"), Node::Keep::World);
    EXPECT_LT((bar.WorldBounds().min - shifted.min).Length(), 0.01);
    EXPECT_LT((bar.WorldBounds().max - shifted.max).Length(), 0.01);

    ExpectError("cannot move under");
    root.SetParent(bar);
}

TEST_F(SceneTest, TemplatesUsePartsAndChangeThem) {
    Resources::I().Override("UIPrefab/Part", R"({"size": 40, "children": [
        {"name": "a", "children": [{"name": "b", "Probe": {"mark": "old"}}]}]})");
    Node& root = Make(R"({"children": [
        {"use": "Part", "pos": [1, 2], "set": {"a/b": {"field": "m_Deep", "Probe": {"mark": "new"}}},
         "children": [{"name": "extra"}]}]})");
    EXPECT_EQ(root.Child("Part")->Size(), (Vec2{40, 40}));
    EXPECT_EQ(root.Child("Part/extra")->SiblingIndex(), 1);
    root.Field<Probe>("m_Deep")->mark += "er";
    EXPECT_EQ(root.Clone(Scene::Root()).Child<Probe>("Part/a/b")->mark, "newer");
}

TEST_F(SceneTest, MistakesInTemplatesAreNamedAndSurvived) {
    Resources::I().Override("UIPrefab/Loop", R"({"children": [{"use": "Loop"}]})");
    const std::pair<const char*, const char*> cases[] = {
        {"{\n\"size\": [1,", "Test: line 2"},
        {R"({"children": [{"name": "a", "sice": 3}]})", "Test/a: unknown key \"sice\""},
        {R"({"Probe": {"mark": 3}})", "Probe.mark: cannot use 3"},
        {R"({"Prove": {}})", "unknown component \"Prove\""},
        {R"({"use": "Nothing"})", "no \"UIPrefab/Nothing\""},
        {R"({"use": "Loop"})", "uses itself"},
        {R"({"NeedsChild": {}})", "Test has no child \"Container/close\""},
    };
    for (const auto& [text, error] : cases) {
        ExpectError(error);
        Make(text);
    }
    Frames();
    EXPECT_EQ(trace.find("ran"), trace.npos);
}

} // namespace
} // namespace vistrel
