#include "../scenes/SceneTest.h"

#include <set>

namespace vistrel::scenes {
namespace {

class StoryDialectTest : public ClipSceneTest {
protected:
    bool CanClickGoalItem(ZuTrigger&) override { return mayFind; }

    bool mayFind = true;
};

TEST_F(StoryDialectTest, TheSameTapDoesOtherThingsThanInDecode) {
    struct Case {
        const char* what;
        TriggerResult result;
        bool isGoal;
        std::string inDecode;
        std::string inStory;
        bool mayFind = true;
    };
    const Case cases[] = {
        {"an ordinary tap", Count(), false, "state 1", "state 1"},
        {"the tap that finds", Count(), true, "state 0, found 1", "state 1, found 1"},
        {"the tap on a goal that may not be found now", Count(), true, "state 1", "state 0", false},
        {"a blink", {result::Blink{}}, false, "state 0, blink 1", "state 0"},
        {"a hook", {result::InvokeAction{7}}, false, "state 0, hook 7", "state 0"},
    };
    const auto outcome = [this](const Case& c, const Dialect& dialect) {
        ClipInfo clip = Clip(1, {On(ActionType::Click, {c.result})});
        clip.triggerInfo->goalItem = c.isGoal;
        mayFind = c.mayFind;
        Build(OnePage({clip}), {}, dialect);
        heard.clear();
        Wait(Input::doubleClickSeconds);
        Click();
        std::string text = Concat("state ", Get(1).stateValue);
        for (const std::string& call : heard)
            text += ", " + call;
        return text;
    };
    for (const Case& c : cases) {
        EXPECT_EQ(outcome(c, dialects::decode), c.inDecode) << c.what;
        EXPECT_EQ(outcome(c, dialects::detective), c.inStory) << c.what;
    }
}

TEST_F(StoryDialectTest, AnOpenGoalTakesAnyRelease) {
    ClipInfo goal = Clip(1, {On(ActionType::Click, {Count()})});
    goal.triggerInfo->goalItem = true;
    const auto released = [&](const Dialect& dialect, Vec2 at, bool hasTapArea) {
        Build(OnePage({goal}), {}, dialect);
        Get(1).isTappedByHost = hasTapArea;
        heard.clear();
        Down({});
        Wait(1.2);
        Up(at);
        EXPECT_EQ(Get(1).stateValue, 0) << "it is no tap";
        return !heard.empty();
    };
    EXPECT_TRUE(released(dialects::detective, {}, false));
    EXPECT_TRUE(released(dialects::detective, {50, 0}, false));
    EXPECT_FALSE(released(dialects::detective, {}, true));
    EXPECT_FALSE(released(dialects::decode, {}, false));
}

TEST_F(StoryDialectTest, TheSlightestSpreadCountsOnlyInAStory) {
    const ZuEvent spread{
        .actionType = ActionType::MultiSlide, .results = {Count()}, .sDis = 80, .sDir = Direction::OppositeHorizontal};
    for (const auto& [dialect, count] : {std::pair{dialects::decode, 0}, {dialects::detective, 1}}) {
        Build(OnePage({Clip(1, {{.events = {spread}}})}), {}, dialect);
        Down({-20, 0});
        Down({20, 0}, 1);
        Frames();
        Input::I().FeedMove(0, Pixel({-25, 0}));
        MoveTo({25, 0}, 1);
        Up({25, 0}, 1);
        Up({-25, 0});
        EXPECT_EQ(Get(1).stateValue, count);
    }
}

TEST_F(StoryDialectTest, ADropIsJudgedAtTheSizeThatTheScreenShows) {
    Build(OnePage({Clip(1, {On(ActionType::BeginDrag, {{result::AddToDragList{1}}}),
                            On(ActionType::EndDrag, {Count()}, {{condition::ContactCheck{{{{1, 2}}}}}})}),
                   Clip(2, {}, {400, 300})}),
          {}, dialects::detective);
    Stroke({{0, 0}, {100, 100}, {160, 200}}); // only the enlarged clip reaches the other
    EXPECT_EQ(Get(1).stateValue, 1);
}

TEST_F(StoryDialectTest, AKilledFrameAnimationRunsOn) {
    for (const char* name : {"a", "b"})
        sprites.push_back(Sprite::Whole(std::make_shared<Texture>(Pixels{1, 1, {0, 0, 0, 0}}, name)));
    ClipInfo clip = Clip(1, {On(ActionType::Click, {{result::Animation{1, AnimationOperationType::Kill, 4}}})});
    clip.clipAnimations = {{anim::Frames{{.animID = 4, .autoPlay = true}, 0.1f, {"a", "b"}}}};
    for (const auto& [dialect, runsOn] : {std::pair{dialects::decode, false}, {dialects::detective, true}}) {
        Build(OnePage({clip}), {}, dialect);
        Wait(0.5);
        Click();
        std::set<std::string> shown;
        for (int frame = 0; frame < 30; ++frame, Frames())
            shown.insert(Get(1).GetSpriteName());
        EXPECT_EQ(shown.size() > 1, runsOn);
    }
}

TEST_F(StoryDialectTest, ASecondFingerPullsNothingAway) {
    Build(OnePage({Clip(1, {On(ActionType::BeginDrag, {{result::AddToDragList{1}}}), On(ActionType::EndDrag)})}), {},
          dialects::detective);
    Down({});
    MoveTo({100, 0});
    Down({-400, -600}, 1);
    MoveTo({110, 0});
    EXPECT_PRED2(IsNear, Get(1).Pose().position, (Vec2{110, 100}));
}

TEST_F(StoryDialectTest, AMissingSensorOpensItsClipAndATurnHasBounds) {
    const AdditionAction turn{.goValue = true,
                              .canBack = true,
                              .tsfItemID = 2,
                              .minValue = {0, 0, -45},
                              .maxValue = {0, 0, 45},
                              .axis = {0, 0, 1}};
    AdditionAction rotation = turn;
    rotation.addActionType = AdditionActionType::ChangeRotate;
    ClipInfo closed = Clip(3, {On(ActionType::Shake, {Count()})}, {0, 500});
    closed.rayTar = false;
    for (const auto& [dialect, isStory] : {std::pair{dialects::decode, false}, {dialects::detective, true}}) {
        Build(OnePage({Clip(1, {{.events = {{.actionType = ActionType::Rotate, .additionActions = {rotation}}}}}),
                       Clip(2, {}, {400, 0}), closed}),
              {}, dialect);
        Stroke({{90, 0}, {60, 60}, {0, 90}, {-60, 60}, {-90, 0}, {-60, -60}});
        const float turned = std::abs(Get(2).GetTransformValue(TransformType::RotationIn360).z);
        EXPECT_EQ(turned > 50, !isStory) << turned;
        EXPECT_GT(turned, 40);
        Click({0, 500});
        EXPECT_EQ(Get(3).stateValue, isStory);
    }
}

TEST_F(StoryDialectTest, ASaveHoldsEveryClipThatIsStillInThePictureAndNoScrollPosition) {
    ClipInfo bare = Clip(0);
    bare.triggerInfo.reset();
    SceneLevel level = OnePage({Clip(1), bare, Clip(2), Clip(3)});
    level.layout = SceneLevel::Layout::ScrolledPages;
    level.scrollInfo = {.size = {2000, 1920}, .active = true};
    Build(level, {}, dialects::detective);
    Get(2).GetNode().SetParent(*scene->GetNode().Parent());
    Get(3).GetNode().MoveToBack();
    const DecodePagesData saved = scene->Capture();
    EXPECT_FALSE(saved.scrollData);
    ASSERT_EQ(saved.clipDatas.size(), 3u);
    for (size_t place = 0; const int id : {3, 1, 0})
        EXPECT_EQ(saved.clipDatas[place++].zuID, id) << "they stand as they are drawn";
}

} // namespace
} // namespace vistrel::scenes
