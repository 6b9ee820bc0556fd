#include "modes/museum/tutorials/LessonCommands.h"

#include "engine/script/ScriptVocabulary.h"
#include "modes/museum/tutorials/Lessons.h"
#include "shell/hub/GameCenterController.h"

namespace vistrel::museum {
namespace {

using enum Overlay::Gesture;
using Text = const std::string&;

void Do(Pilot& pilot, const std::string& command, const Script::Words& words = {}) {
    ScriptVocabulary::I().commands.at(command).run(pilot, words);
}

void Follow(Pilot& pilot, const Script::Words& words) {
    constexpr int mostSteps = 40;
    const auto runs = [lesson = Script::Integer(words[0])] { return MuseumTutorials::I().Current() == lesson; };
    if (!pilot.RunUntil(runs, pilot.patience))
        throw std::runtime_error("lesson " + words[0] + " does not begin");
    for (int step = 0; runs(); ++step) {
        if (step == mostSteps)
            throw std::runtime_error("lesson " + words[0] + " does not end");
        ObeyLesson(pilot);
    }
}

} // namespace

bool ObeyLesson(Pilot& pilot) {
    constexpr double longestPause = 60;
    const Ref<Overlay> overlay = GameCenterController::I().MuseumTutorialWindow();
    const auto isOver = [&] { return !overlay || !overlay->IsRunning(); };
    if (!pilot.RunUntil([&] { return isOver() || overlay->AskedGesture() != None; }, longestPause))
        throw std::runtime_error("the lesson asks for nothing");
    if (isOver())
        return false;
    switch (overlay->AskedGesture()) {
    case Stroke:
        Do(pilot, "stroke", {"6"});
        break;
    case Sweep:
        Do(pilot, "sweep", {"1"});
        break;
    case Drag:
        Do(pilot, "feed");
        break;
    case Tap:
        pilot.TapAt(Pilot::MiddlePixel(*overlay->GetNode().Child("handImg")));
        break;
    default:
        pilot.TapAt(Pilot::MiddlePixel(overlay->GetNode()));
    }
    pilot.Frames(2);
    return true;
}

void RegisterLessonCommands() {
    ScriptVocabulary& words = ScriptVocabulary::I();
    words.commands["follow"] = {1, Follow};
    words.commands["obey"] = {0, [](Pilot& pilot, const Script::Words&) {
                                  const auto isRunning = [] { return MuseumTutorials::I().IsRunning(); };
                                  if (!pilot.RunUntil(isRunning, pilot.patience) || !ObeyLesson(pilot))
                                      throw std::runtime_error("no lesson asks for anything");
                              }};
    words.values["museum.lesson"] = {
        [](Text) { return Concat(MuseumTutorials::I().Current()); },
        [](Text, Text lesson) { MuseumTutorials::I().Start({.index = Script::Integer(lesson)}); }};
}

} // namespace vistrel::museum
