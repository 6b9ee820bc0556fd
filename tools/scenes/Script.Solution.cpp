// The gestures that finish a level, as the game's solver plays them.

#include "scenes/Script.h"
#include "scenes/Phrases.h"

namespace vistrel::tools {
namespace {

constexpr Phrase Gestures[] = {
    {"tap <clip:clip> <int:times> times quickly", R"({"gesture": "tapQuickly"})"},
    {"tap <clip:clip> <int:times> times", R"({"gesture": "tap"})"},
    {"tap <clip:clip>", R"({"gesture": "tap"})"},
    {"drag <clip:clip> onto <clip:other>", R"({"gesture": "drag"})"},
    {"drag <clip:clip> by <real:x> <real:y>", R"({"gesture": "drag"})"},
    {"rub <clip:other> with <clip:clip> <int:times> times", R"({"gesture": "rub"})"},
    {"rub <clip:other> with <clip:clip>", R"({"gesture": "rub", "times": 12})"},
    {"rub <clip:clip> <int:times> times", R"({"gesture": "rub"})"},
    {"rub <clip:clip>", R"({"gesture": "rub", "times": 12})"},
    {"hold <clip:clip> and <clip:other> for <real:seconds>", R"({"gesture": "hold"})"},
    {"hold <clip:clip> with <int:fingers> fingers for <real:seconds>", R"({"gesture": "hold"})"},
    {"hold <clip:clip> for <real:seconds>", R"({"gesture": "hold"})"},
    {"swipe <clip:clip> left", R"({"gesture": "drag", "x": -260})"},
    {"swipe <clip:clip> right", R"({"gesture": "drag", "x": 260})"},
    {"swipe <clip:clip> up", R"({"gesture": "drag", "y": -260})"},
    {"swipe <clip:clip> down", R"({"gesture": "drag", "y": 260})"},
    {"push <clip:clip> by <real:x> <real:y> with <int:fingers> fingers", R"({"gesture": "drag"})"},
    {"circle <clip:clip> by <real:amount>", R"({"gesture": "circle"})"},
    {"pinch <clip:clip> by <real:amount>", R"({"gesture": "pinch"})"},
    {"draw through <clips:through>", R"({"gesture": "draw"})"},
    {"shake <clip:clip>", R"({"gesture": "tap"})"},
    {"wait for <clip:clip>", R"({"gesture": "await"})"},
    {"wait <real:seconds>", R"({"gesture": "wait"})"},
};

} // namespace

void SceneScript::ReadSolution(const Sentence& sentence) {
    Json::Array steps;
    for (const Sentence& line : sentence.below) {
        Words words(line);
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
