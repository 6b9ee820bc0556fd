#include "SceneTest.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/RectClip.h"
#include "modes/scenes/animations/BaseAnimation_Trigger.h"
#include "modes/scenes/engine/DecodePage.h"

namespace vistrel::scenes {
namespace {

using namespace result;
using Op = AnimationOperationType;

class SceneResultsTest : public ClipSceneTest {
protected:
    void Run(result::Any effect) { Get(1).TriggerResultHandle({{std::move(effect)}}); }

    template <class Entry> static ClipInfo Animated(Entry entry, int loops = 1) {
        entry.animID = 4;
        entry.loops = loops;
        ClipInfo clip = Clip(1);
        clip.clipAnimations = {{entry}};
        return clip;
    }

    // It counts how often it is shown, and hides itself again.
    static ClipInfo Counter(int id) {
        return Looping(Hidden(Clip(id, {On(ActionType::Show, {Count(), {ChangeSprite{{}, {id}}}})})));
    }

    static anim::Move MoveRight() {
        anim::Move move;
        move.endPos = {100, 0, 0};
        return move;
    }

    static SceneLevel TwoRooms(SceneLevel::Layout layout) {
        const Clause leave = On(ActionType::LeaveRoom, {Count()});
        const Clause enter = On(ActionType::BackRoom, {Count()});
        return {layout,
                {{{2160, 1920}, "", {Clip(1, {leave}), Clip(3, {}, {900, 0})}, {.id = 1}},
                 {{2160, 1920}, "", {Clip(2, {enter})}, {.id = 0, .oriAlpha = 0, .isActive = false}}},
                {{2160, 1920}, 1, {0.5f, 0}, true}};
    }

    static ChangeRoom ToRoom0() {
        return {
            {0,
             {{1, {{RoomAniType::move, {0, 0, -2000, 0}, 1}}},
              {9, {}},
              {0, {{RoomAniType::idle, {}, 0.5f}, {RoomAniType::alpha, {0, 1}, 1}, {RoomAniType::scale, {2, 1}, 1}}}}}};
    }

    ScrollView& Scroll() const { return *scene->GetNode().Get<ScrollView>(); }
};

TEST_F(SceneResultsTest, EachKindDoesItsWork) {
    const Color red{1, 0, 0, 1};
    const auto told = [&](std::string line) { return [=, this] { return heard == std::vector{line}; }; };
    const auto states = [&](int first, int second) {
        return [=, this] { return Get(1).stateValue == first && Get(2).stateValue == second; };
    };
    const auto at = [&](Vec2 place) { return [=, this] { return IsNear(Get(2).Pose().position, place); }; };
    const auto unchanged = [&] { return heard.empty() && states(0, 5)() && Get(1).Pose().position == Vec2{}; };

    const std::pair<result::Any, std::function<bool()>> cases[] = {
        {ChangeSprite{{3, 99}, {2}}, [&] { return Get(3).IsShown() && !Get(2).IsShown(); }},
        {ChangeState{2, OperationType::Minus, 7}, states(0, -2)},
        {ChangeState{99, OperationType::Set, 7}, states(7, 5)},
        {ChangeState{2, OperationType::Random, 8, 8}, states(0, 8)},
        {ChangeColor{2, red}, [&] { return Get(2).Pose().color == red; }},
        {ChangePosition{{2, true, false, {5, 6}}}, at({305, 6})},
        {ChangePosition{{2, false, true, {0.52f, 0}}}, at({100, 0})},
        {ChangePosition{{99}}, unchanged},
        {ChangeScale{{2, true, false, {1, 2, 3}}}, [&] { return Get(2).Scale() == Vec3{2, 3, 4}; }},
        {ChangeRotate{{2, false, false, {0, 0, -30}}}, [&] { return Get(2).Pose().rotation.z == 330; }},
        {ChangeRayCast{0, false}, [&] { return !Get(1).IsUnder(Pixel({})); }},
        {result::PlaySound{"bell", Op::Play, true}, told("loop bell")},
        {result::PlaySound{"bell", Op::Pause}, told("hush bell")},
        {ChangeSibling{1, -1}, [&] { return Get(1).GetNode().SiblingIndex() == 2; }},
        {ShowTip{2, "x"}, unchanged},
        {result::ShowingItemForbid{2}, told("forbid 2")},
        {result::ShowingItemFree{}, told("free")},
        {ResetDurTimmer{2}, [&] { return Get(2).conditionTimerPro == 0; }},
        {TheScrollActive{true}, [&] { return Scroll().IsEnabled(); }},
        {result::Blink{{1, 2, 3}}, told("blink 3")},
        {result::InvokeAction{2}, told("hook 2")},
        {result::InvokeAction{0}, unchanged},
        {RectMask2D{2, true}, [&] { return Get(2).GetNode().Get<RectClip>() != nullptr; }},
        {ExchangeStateValue{1, 2}, states(5, 0)},
        {ExchangeStateValue{99, 2}, unchanged},
        {GetProps{"key", 1, 1}, unchanged},
        {ChangeParent{1, 2}, [&] { return IsNear(Get(1).Pose().position, {-300, 0}); }},
        {ChangeParent{1, 1}, unchanged},
        {TargetComplete{2}, [&] { return !Get(2).IsShown() && told("completed 2")(); }},
    };
    for (const auto& c : cases) {
        Build({Clip(1), Clip(2, {}, {300, 0}), Hidden(Clip(3))});
        Get(2).stateValue = 5;
        Get(2).conditionTimerPro = 9;
        heard.clear();
        Run(c.first);
        EXPECT_TRUE(c.second()) << "row " << &c - cases;
    }
}

TEST_F(SceneResultsTest, ADialectLeavesOutWhatItsWindowLacks) {
    Build(OnePage({Clip(1)}), {}, dialects::fixGame);
    Run(result::Blink{});
    Run(TheScrollActive{true});
    EXPECT_TRUE(heard.empty());
    EXPECT_FALSE(Scroll().IsEnabled());

    Build(OnePage({Clip(1)}), {}, dialects::detective);
    Run(AddToDragList{1});
    EXPECT_EQ(Get(1).Scale().x, 1.5f);
    Run(RemoveTpDragList{1});
    EXPECT_EQ(Get(1).Scale().x, 1);
}

TEST_F(SceneResultsTest, EachKindOfConditionIsJudged) {
    using enum ConditionState;
    using enum CompareType;
    const auto contact = [](std::vector<int> ids) { return condition::ContactCheck{{{ids}}}; };
    const auto measure = [](std::vector<TransformCheckTrigger> checks) { return condition::TransformCheck{checks}; };
    const TransformTrigger turnedBack{2, TransformType::RotationIn360, Axis::Z, Less, 0};
    const std::pair<condition::Any, ConditionState> cases[] = {
        {condition::DurationTime{0.01f}, Success},
        {condition::DurationTimePro{5}, Runing},
        {condition::StateCheck{}, Fail},
        {condition::StateCheck{{{{{99, NoEquals, 1}}}}}, Fail},
        {condition::StateCheck{{{{{2, Greater, 0}}}, {}}}, Success},
        {contact({1, 3, 2}), Success},
        {contact({1}), Fail},
        {contact({1, 3}), Fail}, // hidden
        {contact({1, 4}), Fail}, // too far
        {measure({{{turnedBack}}}), Success},
        {measure({{{{2, TransformType::Rotation, Axis::Z, Less, 0}}}}), Fail},
        {measure({{{{99}}}, {{turnedBack}}}), Fail},
        {condition::MultiTouch{{GreaterEquals, 1}}, Fail},
        {condition::VisibleFrom{{Equals, 2}}, Success},
        {condition::SupportsGyroscope{false}, Success},
        {condition::GoalItemTipsUnlock{1}, Fail},
        {condition::GoalItemTipsUnlock{2}, Success},
        {UnknownKind{40}, Success},
    };
    Build({Clip(1, {}, {500, 0}), Clip(2, {}, {400, 0}), Hidden(Clip(3, {}, {500, 0})), Clip(4, {}, {299, 0})});
    Get(2).ChangeRotate({0, 0, -30});
    Frames();
    for (const auto& c : cases) {
        std::vector<const Results*> pending;
        EXPECT_EQ(Get(1).CheckCondition({.conditions = {{c.first}}}, pending), c.second) << "row " << &c - cases;
    }
}

TEST_F(SceneResultsTest, TheResultsOfAConditionRunBeforeTheEvents) {
    Build({Clip(1, {On(ActionType::Click, {Count()}, {StateIs(1, 0, {{ChangeState{1, OperationType::Set, 10}}})})})});
    Click();
    EXPECT_EQ(Get(1).stateValue, 11);
}

TEST_F(SceneResultsTest, ScriptsThatHideThemselvesLoopOrNameNothingComeToAnEnd) {
    const auto flip = [](int id) { return TriggerResult{ChangeSprite{{id}, {id}}}; };
    const auto hide = [](int id) { return TriggerResult{ChangeSprite{{}, {id}}}; };
    Build({Looping(Clip(1, {On(ActionType::Hide, {hide(1), hide(2), Count()})})),
           Looping(Clip(2, {On(ActionType::Hide, {hide(1), hide(404), Count()})})),
           Looping(
               Clip(3, {On(ActionType::None, {Count(), {Animation{404, Op::Play, 9, 404}}, {AddToDragList{404}}})}))});
    Get(1).HideItem();
    Frames(3);
    EXPECT_EQ(std::tuple(Get(1).stateValue, Get(2).stateValue, Get(3).stateValue), std::tuple(1, 1, 3));
    EXPECT_FALSE(Get(1).IsShown() || Get(2).IsShown());

    // Each calls the next one twice: 2^500 calls, 500 deep.
    Clips chain;
    for (int id = 1; id <= 500; ++id)
        chain.push_back(Looping(Hidden(Clip(id, {On(ActionType::Show, {flip(id + 1), flip(id + 1), Count(1)})}))));
    Build(chain);
    Get(1).ShowItem();
    Frames(); // the next one has a new budget
    Run(ChangeState{500, OperationType::Set, 3});
    EXPECT_EQ(Get(500).stateValue, 3);
}

// Animations

TEST_F(SceneResultsTest, AnAnimationIsStoppedKilledPausedOrCompleted) {
    const struct {
        Op halfWay;
        bool autoKill;
        float x;
        int calls;
    } cases[] = {{Op::Play, false, 100, 1}, {Op::Play, true, 0, 1},    {Op::Stop, false, 0, 0},
                 {Op::Kill, false, 50, 0},  {Op::Pause, false, 50, 0}, {Op::Resume, false, 100, 1}};
    for (const auto& c : cases) {
        anim::Move move = MoveRight();
        move.autoKill = c.autoKill;
        Build({Animated(move), Counter(2)});
        Run(Animation{1, Op::Play, 4, 2});
        Wait(0.5);
        Run(Animation{1, c.halfWay, 4, 2});
        Wait(1);
        EXPECT_NEAR(Get(1).Pose().position.x, c.x, 2) << &c - cases;
        EXPECT_EQ(Get(2).stateValue, c.calls) << &c - cases;
    }
}

TEST_F(SceneResultsTest, EachKindOfTweenIsHalfWayAfterHalfItsTime) {
    const std::pair<ClipInfo, std::function<float(ClipPose)>> cases[] = {
        {Animated(anim::Rotate{{}, {0, 0, 300}}), [](ClipPose pose) { return pose.rotation.z / 330; }},
        {Animated(anim::Rotate{{}, {0, 0, 500}}), [](ClipPose pose) { return pose.rotation.z / 250; }},
        {Animated(anim::Scale{{}, {3, 1, 1}}), [](ClipPose pose) { return pose.scale.x / 2; }},
        {Animated(anim::Tint{{}, Color::Clear()}), [](ClipPose pose) { return pose.color.a / 0.5f; }},
        {Animated(anim::Path{{}, false, {100, 100, 200, 0}}), [](ClipPose pose) { return pose.position.y / 100; }},
    };
    for (const auto& c : cases) {
        Build({c.first});
        Run(Animation{1, Op::Play, 4});
        Wait(0.5);
        EXPECT_NEAR(c.second(Get(1).Pose()), 1, 0.04f) << &c - cases;
    }
}

TEST_F(SceneResultsTest, FramesBeginWithTheClipsOwnSpriteAndEndOnTheLast) {
    for (const char* name : {"own", "a", "b", "c"})
        sprites.push_back(Sprite::Whole(std::make_shared<Texture>(Pixels{1, 1, {0, 0, 0, 0}}, name)));
    ClipInfo clip = Animated(anim::Frames{{.startDelayTime = 0.2f}, 0.2f, {"a", "b", "c"}}, 2);
    clip.clipName = "own";
    Build({clip, Counter(2)});
    Run(Animation{1, Op::Play, 4, 2});
    std::vector<std::string> shown;
    for (int frame = 0; frame < 200; ++frame, Frames())
        if (shown.empty() || shown.back() != Get(1).GetSpriteName())
            shown.push_back(Get(1).GetSpriteName());
    EXPECT_EQ(Join(shown, " "), "own b c a b c");
    EXPECT_EQ(Get(2).stateValue, 1);
}

// The stage

TEST_F(SceneResultsTest, AfterAChangeOfRoomsOnlyTheNewPageTakesTaps) {
    Build(TwoRooms(SceneLevel::Layout::PageList));
    EXPECT_EQ(scene->Pages()[0]->GetNode().SiblingIndex(), 1);
    Run(ToRoom0());
    Wait(1.1);
    EXPECT_EQ(ClipScene::UiHitted(Pixel({})), nullptr);
    EXPECT_EQ(std::pair(Get(1).stateValue, Get(2).stateValue), std::pair(1, 0));
    Wait(0.5);
    EXPECT_EQ(ClipScene::UiHitted(Pixel({})), &Get(2));
    EXPECT_EQ(Get(2).stateValue, 1);
    EXPECT_EQ(scene->Pages()[1]->GetNode().Get<CanvasGroup>()->alpha, 1);
}

TEST_F(SceneResultsTest, TheSceneScrollsToAClipAndWithOneAtItsEdge) {
    Build(TwoRooms(SceneLevel::Layout::ScrolledPages));
    Down({});
    Run(AddToDragList{1, true});
    MoveTo({-500, 0});
    Wait(1);
    EXPECT_NEAR(Scroll().NormalizedPosition().x, 0, 1e-3f);
    EXPECT_NEAR(Get(1).Pose().position.x, -1040, 1);
    Up({-500, 0});

    Run(FocusWithScroll{{Ease::Linear, 0.5f, 3}});
    Wait(0.6);
    EXPECT_NEAR(Scroll().NormalizedPosition().x, 900.f / 2160 + 0.5f, 1e-3f);
}

TEST_F(SceneResultsTest, OnlyLiftedClipsTakeTapsUntilTheyArePutBack) {
    Build({Clip(1), Clip(2, {}, {300, 0}), Clip(3, {}, {-300, 0})});
    Run(Tutorial{{1, 2, 1}});
    EXPECT_EQ(Input::I().RayCast(Pixel({300, 0})).front(), &Get(2).GetNode());
    EXPECT_EQ(Input::I().RayCast(Pixel({-300, 0})).front()->name, "TutorialMask");
    Run(TutorialRecover{});
    for (const int id : {1, 2, 3})
        EXPECT_EQ(Get(id).GetNode().SiblingIndex(), id - 1);
    EXPECT_EQ(Input::I().RayCast(Pixel({-300, 0})).front(), &Get(3).GetNode());
}

// Saving

TEST_F(SceneResultsTest, ASavedSceneOfEachLayoutComesBackAsItWouldHaveEnded) {
    using enum SceneLevel::Layout;
    for (const SceneLevel::Layout layout : {SinglePage, PageList, ScrolledPages}) {
        SceneLevel level = TwoRooms(layout);
        Clips& clips = level.pages[0].clipInfos;
        clips[0].clipAnimations = Animated(MoveRight()).clipAnimations;
        clips.insert(clips.end(), {Counter(4), Clip(5, {}, {0, 50}), {.position = {1, 2}}, {.position = {3, 4}}});
        const std::string path = Concat(dataFolder, "/scene", static_cast<int>(layout));
        Build(level);
        level = ReadLevel(WriteLevel(level, dialects::decode), dialects::decode);
        scene->BuildFromSave(level, {}, path);

        Run(ChangeRotate{{3, false, false, {0, 0, -90}}});
        Run(ChangeParent{5, 3});
        Run(ChangeScale{{3, false, false, {2, 2, 1}}});
        Run(ChangeRayCast{3, false});
        Run(Animation{1, Op::Play, 4, 4});
        if (layout != SinglePage)
            Run(ToRoom0());
        if (layout == ScrolledPages)
            Scroll().SetNormalizedPosition({0.25f, 0});
        Frames(2);
        scene->SaveAndClear();

        scene->BuildFromSave(level, {}, path);
        EXPECT_EQ(Get(1).Pose().position.x, 100);
        EXPECT_EQ(Get(4).stateValue, 1);
        EXPECT_EQ(Get(3).Pose().rotation.z, 270);
        EXPECT_FALSE(Get(3).Img().takesTaps);
        EXPECT_PRED2(IsNear, Get(5).Pose().position, (Vec2{-900, 100}));
        EXPECT_NEAR(Get(5).Scale().x, 2, 1e-3f);
        EXPECT_EQ(scene->Triggers()[5]->Pose().position, (Vec2{3, 4}));
        if (layout != SinglePage) {
            EXPECT_EQ(ClipScene::UiHitted(MiddlePixel(Get(2).GetNode())), &Get(2));
            EXPECT_EQ(Get(2).stateValue, 1);
        }
        if (layout == ScrolledPages)
            EXPECT_NEAR(Scroll().NormalizedPosition().x, 0.25f, 1e-3f);

        level.layout = layout == SinglePage ? PageList : SinglePage;
        scene->BuildFromSave(level, {}, path);
        EXPECT_EQ(Get(4).stateValue, 0) << "a file of the other kind counts as none";
    }
}

TEST_F(SceneResultsTest, AnAutomaticAnimationIsSavedAtItsStartAndStaysStopped) {
    anim::Move move = MoveRight();
    move.autoPlay = true;
    const SceneLevel level = OnePage({Animated(move, Forever)});
    Build(level);
    Wait(0.5);
    EXPECT_TRUE(scene->IsAtRest());
    Build(level, scene->Capture());
    EXPECT_EQ(Get(1).Pose().position, Vec2{});
    EXPECT_TRUE(Get(1).FindAnimation(4)->OnPlayMode());
    Run(Animation{1, Op::Kill, 4});
    Build(level, scene->Capture());
    EXPECT_FALSE(Get(1).FindAnimation(4)->OnPlayMode());
}

} // namespace
} // namespace vistrel::scenes
