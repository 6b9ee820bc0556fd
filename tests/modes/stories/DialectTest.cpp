#include "../scenes/SceneTest.h"

namespace vistrel::scenes {
namespace {

using StoryDialectTest = ClipSceneTest;

TEST_F(StoryDialectTest, TheSameTapDoesOtherThingsThanInDecode) {
    struct Case {
        const char* what;
        TriggerResult result;
        bool isGoal;
        std::string inDecode;
        std::string inStory;
    };
    const Case cases[] = {
        {"an ordinary tap", Count(), false, "state 1", "state 1"},
        {"the tap that finds", Count(), true, "state 0, found 1", "state 1, found 1"},
        {"a blink", {result::Blink{}}, false, "state 0, blink 1", "state 0"},
        {"a hook", {result::InvokeAction{7}}, false, "state 0, hook 7", "state 0"},
    };
    const auto outcome = [this](const Case& c, const Dialect& dialect) {
        ClipInfo clip = Clip(1, {On(ActionType::Click, {c.result})});
        clip.triggerInfo->goalItem = c.isGoal;
        Build(OnePage({clip}), {}, dialect);
        heard.clear();
        Frames();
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

} // namespace
} // namespace vistrel::scenes
