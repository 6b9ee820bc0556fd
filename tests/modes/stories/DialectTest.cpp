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

} // namespace
} // namespace vistrel::scenes
