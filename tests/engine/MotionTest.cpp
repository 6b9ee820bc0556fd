#include "engine/motion/Tween.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

struct MotionTest : GameTest {
    Node& node = Scene::Root().AddChild("node");
    std::string trace;

    Action Note(std::string text) {
        return [this, text] { trace += text; };
    }

    struct NoteOnExit {
        ~NoteOnExit() { trace += "~"; }
        std::string& trace;
    };

    Routine Inner(std::string name) {
        const NoteOnExit guard{trace};
        trace += name;
        co_await Seconds{0.1};
        trace += name;
    }

    Routine Outer() {
        co_await Inner("a");
        co_await tween::MoveX(node, 10, 0.1f);
        trace += "moved";
        co_await WaitUntil([&] { return node.Position().y > 0; });
        co_await Inner("b");
    }

    Routine Failing() {
        co_await NextFrame();
        throw std::runtime_error("lost the thread");
    }

    Routine CallFailing() {
        co_await Failing();
        trace += "went on";
    }
};

TEST(Ease, EveryNumberRunsFromZeroToOneWithoutAJump) {
    for (int number = 0; number <= 35; ++number) {
        const auto ease = static_cast<Ease>(number);
        EXPECT_EQ(Evaluate(ease, 0), 0) << number;
        EXPECT_EQ(Evaluate(ease, 1), 1) << number;
        for (int step = 0; step < 1000; ++step)
            ASSERT_NEAR(Evaluate(ease, step / 1000.f), Evaluate(ease, (step + 1) / 1000.f), 0.05) << number;
    }
}

TEST(Ease, StoredNumbersKeepTheirShapes) {
    const std::pair<int, float> atAQuarter[] = {{0, 0.4375f},  {1, 0.25f},    {3, 0.3827f},  {8, 0.0156f},
                                                {16, 0.0156f}, {27, 0.8174f}, {30, 0.4727f}, {32, 0.25f},
                                                {33, 0.0625f}, {99, 0.4375f}};
    for (const auto& [number, value] : atAQuarter)
        EXPECT_NEAR(Evaluate(static_cast<Ease>(number), 0.25f), value, 1e-3) << number;
}

TEST(Curve, PeaksOnlyAtItsPoints) {
    const Curve curve{{{0, 0}, {0.6f, 1.04f}, {1, 1}}};
    EXPECT_FLOAT_EQ(curve.Evaluate(0.6f), 1.04f);
    EXPECT_EQ(curve.Evaluate(1), 1);
    for (float t = 0; t < 1; t += 0.01f)
        EXPECT_LE(curve.Evaluate(t), 1.0401f);
}

TEST_F(MotionTest, TweenTakesItsStartWhenItBeginsAndCompletesOnTime) {
    tween::MoveX(node, 200, 0.5f).SetDelay(0.5f).SetEase(Ease::Linear).OnComplete(Note("done"));
    Wait(0.25);
    node.SetX(100);
    Wait(0.5);
    EXPECT_NEAR(node.Position().x, 150, 0.01);
    Frames(14);
    EXPECT_EQ(trace, "");
    Frames(1);
    EXPECT_EQ(trace, "done");
    EXPECT_EQ(node.Position().x, 200);
}

TEST_F(MotionTest, KilledOrOrphanedTweensDoNotCompleteButCompletedOnesDo) {
    tween::Delay(node, 1, Note("killed")).Kill();
    tween::MoveY(node, 5, 1).OnComplete(Note("completed")).Complete();
    EXPECT_EQ(node.Position().y, 5);
    tween::Delay(node, 0, Note(",instant"));
    tween::Sequence(Owner::None()).Append(tween::MoveX(node, 1, 1).OnComplete(Note("orphan"))).Call(Note(",rest"));
    Frames();
    node.Destroy();
    Wait(2);
    EXPECT_EQ(trace, "completed,instant,rest");
}

TEST_F(MotionTest, SequencesLoopAsAWhole) {
    const struct {
        LoopType type;
        float inSecondLoop;
        float atEnd;
    } cases[] = {{LoopType::Restart, 25, 100}, {LoopType::Yoyo, 75, 0}, {LoopType::Incremental, 125, 200}};
    for (const auto& [type, inSecondLoop, atEnd] : cases) {
        node.SetX(0);
        tween::Sequence(node)
            .Wait(0.5f)
            .Append(tween::MoveX(node, 100, 1).SetEase(Ease::Linear))
            .Wait(0.5f)
            .SetLoops(2, type);
        Wait(2.75);
        EXPECT_NEAR(node.Position().x, inSecondLoop, 0.01);
        Wait(1.25);
        EXPECT_NEAR(node.Position().x, atEnd, 0.01);
    }
}

TEST_F(MotionTest, ALongFrameSkipsNoCallOfASequenceAndAKillStopsTheRest) {
    Tween sequence = tween::Sequence(node);
    sequence.Call(Note("a")).Wait(0.1f).Call(Note("b")).Wait(0.1f).Call([&] { sequence.Kill(); }).Call(Note("c"));
    sequence.OnComplete(Note("d"));
    app->engine.Frame(5);
    EXPECT_EQ(trace, "ab");
}

TEST_F(MotionTest, RotatesTheShortWayAndFollowsPaths) {
    tween::Rotate(node, 300.f, 1).SetEase(Ease::Linear);
    tween::FollowPath(node, {{100, 0}, {100, 300}}, 1, PathType::Linear, false, [&](int i) {
        trace += Concat(i);
    }).SetEase(Ease::Linear);
    Wait(0.5);
    EXPECT_NEAR(node.Rotation(), 330, 0.01);
    EXPECT_NEAR(node.Position().y, 100, 0.01);
    Wait(0.5);
    EXPECT_EQ(trace, "01");

    tween::Shake(node, 0.5f);
    Wait(0.1);
    EXPECT_NE(node.Position(), (Vec2{100, 300}));
    Wait(0.4);
    EXPECT_EQ(node.Position(), (Vec2{100, 300}));
}

TEST_F(MotionTest, RoutinesNestAndWait) {
    const RoutineHandle handle = Routines::I().Start(node, Outer());
    EXPECT_EQ(trace, "a");
    Frames(6);
    EXPECT_EQ(trace, "aa~");
    Wait(1);
    EXPECT_EQ(trace, "aa~moved");
    node.SetY(1);
    Frames();
    handle.Stop();
    EXPECT_EQ(trace, "aa~movedb~");
    EXPECT_FALSE(handle.IsRunning());
}

TEST_F(MotionTest, AComponentsRoutineEndsWhenItsNodeHides) {
    auto& component = node.Add<Component>();
    component.StartRoutine(Inner("a"));
    Routines::I().Start(component, Inner("b"));
    node.SetActive(false);
    Wait(1);
    EXPECT_EQ(trace, "ab~b~");
}

TEST_F(MotionTest, OnlyWhatBeginsLaterMovesWhileTimeStandsStill) {
    struct Stopwatch : Component {
        void Update() override { seconds += Time::Delta(); }
        static Routine Count(double& seconds) {
            for (;; seconds += 0.1)
                co_await Seconds{0.1};
        }
        void Start() override {
            tween::Value(this, 0, 10, 10, [this](float value) { tweened = value; }).SetEase(Ease::Linear);
            StartRoutine(Count(counted));
        }
        std::string Read() const { return Format("{0:0.0} {1:0.0} {2:0.0}", seconds, tweened, counted); }
        double seconds = 0, tweened = 0, counted = 0;
    };
    const auto& behind = Scene::Root().AddChild("Behind").Add<Stopwatch>();
    Wait(1.03);
    Time::BeginEra();
    Time::StandStill(true);
    const auto& inFront = Scene::Root().AddChild("InFront").Add<Stopwatch>();
    const std::string before = behind.Read();
    Wait(2.02);
    EXPECT_EQ(behind.Read(), before);
    EXPECT_EQ(inFront.Read(), "2.0 2.0 2.0");
    Time::StandStill(false);
    Wait(1);
    EXPECT_EQ(behind.Read(), "2.0 2.0 2.0");
}

TEST_F(MotionTest, AFailureEndsTheWholeRoutine) {
    ExpectError("lost the thread");
    const RoutineHandle handle = Routines::I().Start(node, CallFailing());
    Frames(2);
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_EQ(trace, "");
}

} // namespace
} // namespace vistrel
