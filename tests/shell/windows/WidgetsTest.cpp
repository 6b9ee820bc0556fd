/*
 * Tests window widgets and effects in the running engine. Nodes are built from inline JSON or
 * templates beneath the window root, input is fed in at pixel positions, and waits let animations
 * run before their results are read. Test positions are root units measured from the middle with y
 * upwards, and Pixel turns them into what the input calls take. The mask's mesh is also checked
 * without drawing it, by counting the triangles over chosen points.
 */
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/io/Resources.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Image.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/effects/EffectAnim.h"
#include "shell/windows/effects/EffectManager.h"
#include "shell/windows/widgets/HollowOutImage.h"
#include "shell/windows/widgets/OperateHandle.h"
#include "shell/windows/widgets/ProcessOverlay.h"
#include "shell/windows/widgets/SelectedBar.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

class WidgetsTest : public GameTest {
protected:
    static Node& Root() { return UICenterMasterManager::I().UINormalWindowRoot(); }
    static Vec2 Pixel(Vec2 units) { return Screen::I().ToPixel(Root().ToWorld(units)); }

    template <class T> static T& Load(std::string_view name) {
        return *Templates::I().Instantiate(Concat("UIPrefab/", name), Root()).Get<T>();
    }

    // 800 square, in a scroll view of its own size.
    Node& MakePicture(float y = 0) {
        // Picture and view are equally large, so at scale 1 the picture has no room to move, while
        // at 2 it can shift by 400 either way. Tests reach the view through Parent().
        Node& view = Make(R"({"size": 800, "RectClip": {}, "ScrollView": {"horizontal": true},
            "children": [{"size": 800, "Image": {"takesTaps": true}}]})",
                          Root());
        view.SetY(y);
        return view.ChildAt(0);
    }

    void TurnWheel(Vec2 pixel, float steps) {
        Input::I().FeedWheel(pixel, steps);
        Wait(0.6);
    }
};

TEST_F(WidgetsTest, EveryPartCanBeMade) {
    const std::vector<std::string> parts = Resources::I().List("UIPrefab/Parts/");
    // Without this an empty listing would pass, as the loop would have nothing to make.
    EXPECT_FALSE(parts.empty());
    for (const std::string& part : parts)
        Templates::I().Instantiate(part, Root());
    Frames(2);
}

TEST_F(WidgetsTest, AMaskLetsOnlyItsTargetBeTapped) {
    Node& target = Make(R"({"size": 100, "Image": {"takesTaps": true}})", Root());
    auto& mask = *Make(R"({"anchor": "stretch", "HollowOutImage": {"color": "clear"}})", Root()).Get<HollowOutImage>();
    int completions = 0;
    mask.SetTarget({}, 900, 50, 1, nullptr, [&] { ++completions; });
    EXPECT_EQ(Input::I().RayCast(Pixel({})).at(0), &mask.GetNode());

    mask.SetTarget({}, 900, 300, 0.3f, &target, [&] { ++completions; });
    // The wait outlasts both durations. The second call comes while the first still runs, yet both
    // completions count. A first animation left running would have ended last, with the radius at
    // 50.
    Wait(1.1);
    EXPECT_EQ(completions, 2);
    EXPECT_EQ(mask.radius, 300);
    EXPECT_EQ(Input::I().RayCast(Pixel({40, 40})).at(0), &target);
    for (const float x : {150.f, 450.f})
        EXPECT_EQ(Input::I().RayCast(Pixel({x, 0})).at(0), &mask.GetNode());
}

// How often the triangles cover a point.
int CountCovering(const Mesh& mesh, Vec2 point) {
    int count = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        // Each cross product tells on which side of an edge the point lies; three equal signs mean
        // inside, whichever way the triangle winds. For (0, 0), (4, 0), (0, 4) and the point (1,
        // 1) they are 4, 8 and 4. A point on an edge gives 0 and does not count.
        std::array<float, 3> sides;
        for (size_t side = 0; side < 3; ++side) {
            const Vec2 from = mesh.vertices[mesh.indices[i + side]].position;
            const Vec2 way = mesh.vertices[mesh.indices[i + (side + 1) % 3]].position - from;
            sides[side] = way.x * (point - from).y - way.y * (point - from).x;
        }
        count += std::ranges::all_of(sides, [](float side) { return side > 0; }) ||
                 std::ranges::all_of(sides, [](float side) { return side < 0; });
    }
    return count;
}

TEST_F(WidgetsTest, AMaskCoversEverythingOnceButItsHole) {
    struct Case {
        std::string keys;
        size_t vertexCount;
        Vec2 justInside, justOutside;
    };
    // The paired points straddle the outline: for radius 100, (60, 79) is 99.2 from the middle and
    // (61, 81) is 101.4. Precision 0 leaves a diamond, where 40 + 58 is below 100 and 41 + 61
    // above. A corner size of -200 acts as 0, so the side stays at x = 100. In the last case the
    // scale divides the local half size: 100 / 2 = 50 and 60 / 0.5 = 120.
    const Case cases[] = {
        {R"("radius": 100)", 112, {60, 79}, {61, 81}},
        {R"("radius": 100, "precision": 0)", 12, {40, 58}, {41, 61}},
        {R"("radius": 100, "cornerSize": [200, 50])", 112, {260, 129}, {261, 131}},
        {R"("radius": 100, "cornerSize": [-200, 50])", 112, {99, 49}, {101, 49}},
        {R"("radius": 100, "origin": [350, -550])", 112, {370, -455}, {370, -445}},
        {R"("radius": 900)", 112, {399, 599}, {2000, 0}},
        {R"("HollowCircle": false, "size": [100, 60])", 8, {99, 59}, {99, 61}},
        {R"("HollowCircle": false, "size": [100, 60]}, "scale": [2, 0.5], "RectClip": {)", 8, {49, 119}, {51, 119}},
    };
    for (const auto& [keys, vertexCount, justInside, justOutside] : cases)
        for (const bool reverse : {false, true}) {
            SCOPED_TRACE(Concat(keys, " reverse ", reverse));
            Node& node = Make(Concat(R"({"size": [800, 1200], "HollowOutImage": {"Reverse": )",
                                     reverse ? "true, " : "false, ", keys, "}}"),
                              Root());
            auto& mask = *node.Get<HollowOutImage>();
            const Mesh mesh = mask.BuildMesh();
            EXPECT_EQ(mesh.vertices.size(), vertexCount - (reverse && mask.HollowCircle ? 3 : 0));
            // Reverse fills the hole and leaves the rest open. The bool compares as 0 or 1, so two
            // overlapping triangles fail just as a gap does.
            EXPECT_EQ(CountCovering(mesh, justInside), reverse);
            for (const Vec2 point : {justOutside, Vec2{-398, 597}, {-397, -599}, {3, 590}, {-390, 7}})
                if (node.LocalRect().Contains(point) && mask.radius < 900)
                    EXPECT_EQ(CountCovering(mesh, point), !reverse) << point.x << ", " << point.y;
            EXPECT_GE(mask.cornerSize.x, 0);
            EXPECT_EQ(mesh.vertices.back().uv, Vec2());
            mask.sprite = Sprite::Load("ui/picture");
            const Vertex corner = mask.BuildMesh().vertices.front();
            // Place runs from -0.5 to 0.5 across the node, with y turned over for the texture. A
            // vertex at (-400, 600) gives (-0.5, -0.5), which is the sprite's centre minus half
            // its size.
            const Vec2 place{corner.position.x / 800, -corner.position.y / 1200};
            EXPECT_LT((corner.uv - mask.sprite->Uv().Center() - place * mask.sprite->Uv().Size()).Length(), 0.001f);
        }
}

TEST_F(WidgetsTest, AHoleFitsWhatItFollowsInAWindowOfAnotherSize) {
    Node& target =
        Make(R"({"anchor": "right", "size": 100, "WidePlace": {"pos": [-50, 0], "size": [200, 300]}})", Root());
    auto& mask = *Make(R"({"anchor": "stretch", "HollowOutImage": {}})", Root()).Get<HollowOutImage>();
    const Vec2 upright = Screen::I().pixelSize;
    // The target grows from 100 by 100 to 200 by 300. A plain circle grows with the diagonal, 10 *
    // 360.6 / 141.4 = 25.5, while 160 is the radius 10 plus 150, half the new height.
    for (const auto& [corner, wideHalfHeight] : {std::pair{0.f, 25.5f}, {50.f, 160.f}}) {
        mask.Follow(&target);
        mask.SetTarget(nullptr, {}, {}, 10, 10, {90, 90}, {corner, corner}, 0.3f);
        Wait(0.5);
        Screen::I().pixelSize = {1600, 900};
        Frames(2);
        EXPECT_NEAR(mask.GetNode().ToWorld(mask.origin).x, target.WorldBounds().Center().x, 0.01f);
        EXPECT_NEAR(mask.HalfSize().y, wideHalfHeight, 0.1f);
        Screen::I().pixelSize = upright;
        Frames(2);
        EXPECT_NEAR(mask.HalfSize().y, 10 + corner, 0.1f);
    }
}

TEST_F(WidgetsTest, APinchFollowsTheFingersWithinItsLimits) {
    Node& picture = MakePicture();
    auto& handle = Root().Add<OperateHandle>();
    handle.SetTargetRect(picture);
    std::string calls;
    handle.SetAction(handle, [&] { calls += "("; }, [&] { calls += ")"; });

    // The scale carries over from pinch to pinch and is held between 1 and 2: 1.5 * 2 = 3 becomes
    // 2, and 2 * 0.3 = 0.6 becomes 1.
    for (const auto& [factor, scale] : {std::pair{1.5f, 1.5f}, {2.f, 2.f}, {0.3f, 1.f}}) {
        Pinch(*picture.Parent(), factor);
        Frames(2);
        EXPECT_NEAR(picture.Scale().x, scale, 0.05f);
    }
    EXPECT_EQ(calls, "()()()");
    EXPECT_NEAR(picture.Position().Length(), 0, 0.5f);

    handle.SetEnabled(false);
    Pinch(*picture.Parent(), 2);
    EXPECT_EQ(picture.Scale().x, 1);
}

TEST_F(WidgetsTest, TheWheelZoomsAboutThePointerButNotBelowAPopup) {
    Node& picture = MakePicture();
    auto& handle = Root().Add<OperateHandle>();
    handle.SetTargetRect(picture);
    const Vec2 spot{250, -150};
    TurnWheel(Pixel(spot), 3);
    // Three steps of 1.2 make 1.728. The picture began unmoved at scale 1, so the spot had the
    // same coordinates in it as in the root, and must still lie under the pointer.
    EXPECT_NEAR(picture.Scale().x, 1.728f, 0.001f);
    EXPECT_LT((Screen::I().ToPixel(picture.ToWorld(spot)) - Pixel(spot)).Length(), 1);
    EXPECT_FALSE(handle.OnZoom());

    // Out again about another point: no gap opens at the edge.
    TurnWheel(Pixel(-spot), -9);
    EXPECT_NEAR(picture.Position().Length(), 0, 0.5f);

    OpenSampleWindow(WindowID_Confirm);
    TurnWheel(Pixel(spot), 3);
    EXPECT_EQ(picture.Scale().x, 1);
}

TEST_F(WidgetsTest, TwoPicturesShowTheSamePart) {
    Node& upper = MakePicture(420);
    Node& lower = MakePicture(-420);
    Root().Add<OperateHandleThird>().SetTargetRects(upper, lower);
    // The pointer is at the middle of the lower view, so the zoom shifts nothing and the later
    // offset comes from the drag.
    TurnWheel(Pixel({0, -420}), 9);
    Drag(*upper.Parent(), {200, 100});
    Wait(1);
    EXPECT_EQ(upper.Scale().x, 2);
    EXPECT_EQ(lower.Scale().x, 2);
    EXPECT_GT(upper.Position().x, 150);
    EXPECT_EQ(lower.Position(), upper.Position());
}

TEST_F(WidgetsTest, ProgressLightsTheMarksThatItHasPassed) {
    struct Case {
        int needed, remain1, found, lit;
        float fill;
    };
    auto& overlay = Load<ProcessOverlay>("Parts/ProcessOverlay");
    // Marks stand at the needed count less what remains: 10 - 5 = 5, 10 - 2 = 8 and 10 - 0 = 10.
    // With 14 remaining the first would stand at -4, yet it stays dark until something is found. A
    // need of 0 gives an empty bar.
    for (const Case c : {Case{10, 5, 4, 0, 0.4f},
                         {10, 5, 5, 1, 0.5f},
                         {10, 5, 8, 2, 0.8f},
                         {10, 5, 12, 3, 1},
                         {10, 14, 0, 0, 0},
                         {10, 14, 1, 1, 0.1f},
                         {0, 5, 3, 0, 0}}) {
        overlay.Init(c.needed, c.remain1, 2, 0);
        overlay.RefreshShowing(c.found);
        Wait(0.5);
        EXPECT_EQ(overlay.LitMarks(), c.lit) << c.found << " of " << c.needed;
        EXPECT_FLOAT_EQ(overlay.GetNode().Child<Image>("Fill")->fillAmount, c.fill);
    }
}

TEST_F(WidgetsTest, ATappedStarLightsThoseBeforeIt) {
    auto& bar = Load<SelectedBar>("Parts/SelectedBar");
    std::vector<int> marks;
    bar.Init(bar, [&] { marks.push_back(bar.Selected()); });
    Tap("Star4");
    Tap("Star2");
    EXPECT_TRUE(Find("Star1/Lit") && Find("Star2/Lit") && !Find("Star3/Lit"));
    // Minus one clears the choice, and the callback runs for this too, with 0 selected.
    bar.ChangeState(-1);
    EXPECT_FALSE(Find("Lit"));
    EXPECT_EQ(marks, (std::vector{4, 2, 0}));
}

TEST_F(WidgetsTest, DecorationsRestWhenNobodyTouchesAnything) {
    const Node& calm = Make(R"({"IdleMotion": {"bob": 9, "pulse": 0.1, "spin": 50}})", Root());
    const Node& guide = Make(R"({"IdleMotion": {"bob": 9, "ceaseless": true}})", Root());
    const auto moves = [this](const Node& node) {
        const Affine before = node.World();
        Wait(0.3);
        const Affine after = node.World();
        return before.origin != after.origin || before.xAxis != after.xAxis;
    };
    EXPECT_TRUE(moves(calm));
    Wait(8);
    EXPECT_FALSE(moves(calm));
    EXPECT_NEAR(calm.Position().y, 0, 0.01f);
    EXPECT_TRUE(moves(guide));
    // The tap lands well away from both decorations, so a touch elsewhere is enough to wake the
    // resting one.
    TapAt(Pixel({300, 300}));
    EXPECT_TRUE(moves(calm));
}

TEST_F(WidgetsTest, EffectsAreReusedOnceTheyAreFree) {
    EffectManager& effects = EffectManager::I();
    int done = 0;
    // Two at once need two nodes; the third play comes 0.7 seconds later, when one can be taken
    // again.
    for (int i = 0; i < 2; ++i)
        effects.PlayStarBoomParticle({}, effects, [&] { ++done; });
    Wait(0.7);
    effects.PlayStarBoomParticle({}, effects, [&] { ++done; });
    EXPECT_EQ(Root().GetAll<BoomAnim>().size(), 2u);

    effects.Clear();
    Wait(1);
    // Three plays but two completions: Clear drops the callback of the one still running.
    EXPECT_EQ(done, 2);
    EXPECT_EQ(Root().ChildCount(), 0);
}

TEST_F(WidgetsTest, AFlyingStarArrivesBeforeItsTrailHasFaded) {
    const Vec2 target{2, 4};
    bool arrived = false;
    EffectManager::I().PlayStarMoveParticle({-1, -1}, target, Root(), [&] { arrived = true; });
    const MoveAnim& effect = *Root().GetAll<MoveAnim>().at(0);
    // The flight ends between 0.5 and 0.7 seconds, but the effect stays taken until its trail has
    // gone, since showing it anew would cut the trail short.
    Wait(0.5);
    EXPECT_FALSE(arrived);
    Wait(0.2);
    EXPECT_TRUE(arrived);
    EXPECT_LT((effect.GetNode().Child("Head")->WorldPosition() - target).Length(), 0.001f);
    EXPECT_FALSE(effect.CanShow());
    Wait(1);
    EXPECT_TRUE(effect.CanShow());
}

TEST_F(WidgetsTest, AFountainEndsAndSnowAndTwinklesGoOn) {
    auto& fountain = Load<FountainAnim>("EffectAnim/FountainAnim");
    auto& twinkle = Load<TwinkleAnim>("EffectAnim/TwinkleAnim");
    auto& snow = Load<SnowAnim>("EffectAnim/SnowAnim");
    fountain.Init(2, 11, 50);
    fountain.Show({});
    twinkle.Init(1, 6, 80);
    twinkle.Show({});
    snow.Show();
    Wait(15);
    EXPECT_TRUE(fountain.CanShow());
    for (EffectAnim* endless : std::initializer_list<EffectAnim*>{&twinkle, &snow}) {
        EXPECT_TRUE(std::ranges::any_of(endless->GetNode().GetAll<Image>(false), [](const Image* piece) {
            return piece->GetNode().Scale().x > 0.5f && std::abs(piece->GetNode().Position().y) < 500;
        }));
        endless->Hide();
    }
    // This covers the fountain as well, which has to put its pieces away without a call to Hide.
    EXPECT_TRUE(Root().GetAll<Image>(false).empty());
}

} // namespace
} // namespace vistrel
