// The gestures that finish a level, as the game's solver plays them.

#include "scenes/Script.h"
#include "scenes/Phrases.h"

namespace vistrel::tools {
namespace {

// Turns the lines below "solution" into the steps a solver plays. ReadSolution gives each line to
// ReadGesture, which matches it against the table and throws if nothing fits or words are left
// over. Presets in the table fill what the wording leaves out: a swipe to the left is a drag with
// x at -260, and rubbing without a count has 12 times.
constexpr Phrase Gestures[] = {
    {"tap <clip:clip> <int:times> times quickly", "tapQuickly"},
    {"tap <clip:clip> <int:times> times", "tap"},
    {"tap <clip:clip>", "tap"},
    {"drag <clip:clip> onto <clip:other>", "drag"},
    {"drag <clip:clip> by <real:x> <real:y>", "drag"},
    {"rub <clip:other> with <clip:clip> <int:times> times", "rub"},
    {"rub <clip:other> with <clip:clip>", "rub", R"({"times": 12})"},
    {"rub <clip:clip> <int:times> times", "rub"},
    {"rub <clip:clip>", "rub", R"({"times": 12})"},
    {"hold <clip:clip> and <clip:other> for <real:seconds>", "hold"},
    {"hold <clip:clip> with <int:fingers> fingers for <real:seconds>", "hold"},
    {"hold <clip:clip> for <real:seconds>", "hold"},
    {"swipe <clip:clip> left", "drag", R"({"x": -260})"},
    {"swipe <clip:clip> right", "drag", R"({"x": 260})"},
    {"swipe <clip:clip> up", "drag", R"({"y": -260})"},
    {"swipe <clip:clip> down", "drag", R"({"y": 260})"},
    {"push <clip:clip> by <real:x> <real:y> with <int:fingers> fingers", "drag"},
    {"circle <clip:clip> by <real:amount>", "circle"},
    {"pinch <clip:clip> by <real:amount>", "pinch"},
    {"draw through <clips:through>", "draw"},
    {"shake <clip:clip>", "tap"},
    {"wait for <clip:clip>", "await"},
    {"wait <real:seconds>", "wait"},
};

} // namespace

// Read calls this after the rules, when the clips have their numbers and the pauses are gathered.
void SceneScript::ReadSolution(const Sentence& sentence) {
    Json::Array steps;
    for (const Sentence& line : sentence.below) {
        Words words(line);
        // The label keeps the line's number and wording, so that a step can be traced back to the
        // script.
        steps.push_back(ReadGesture(words).Set("text", "line " + std::to_string(line.line) + ", " + line.text));
    }
    // A solver goes on once none of the pauses is running.
    scene.solution = Json::Object({{"pauses", script::Ids(pauses)}, {"steps", steps}});
}

Json SceneScript::ReadGesture(Words& words) {
    const auto match = MatchPhrase(words, Gestures, scene);
    if (!match)
        throw words.Error("\"" + words.Source().text + "\" is no gesture of a solution");
    words.ExpectEnd();
    return match->record;
}

} // namespace vistrel::tools
