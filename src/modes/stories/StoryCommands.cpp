#include "modes/stories/StoryCommands.h"

#include "core/base/Search.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/stories/DetectiveGameWindow.h"
#include "modes/stories/DetectiveManager.h"
#include "shell/hub/GameCenterController.h"

namespace vistrel::stories {
namespace {

using Phase = DetectiveGameWindow::Phase;

constexpr double clickGateSeconds = 0.35;

bool IsIn(Phase phase) {
    const DetectiveGameWindow* window = DetectiveManager::I().GameWindow();
    return window && window->GetPhase() == phase;
}

void Open(const std::string& asset) {
    const Story* story = FindRow(DetectiveManager::I().progress.Stories(), &Story::assetName, asset);
    if (!story)
        throw std::runtime_error(Concat("there is no story \"", asset, "\""));
    if (GameCenterController::I().InGameWindow)
        GameCenterController::I().ReturnToMenuWindow();
    DetectiveManager::I().EnterLevel(*story);
}

void Solve(Pilot& pilot) {
    StorySolver(pilot).PlayAll();
    if (!IsIn(Phase::Over))
        throw std::runtime_error("the solution leaves a question open");
}

std::string PassedCount(const std::string&) {
    StoryProgress& progress = DetectiveManager::I().progress;
    return Concat(
        std::ranges::count_if(progress.Stories(), [&](const Story& story) { return progress.Info(story).passLevel; }));
}

} // namespace

scenes::SceneSolver StorySolver(Pilot& pilot) {
    const DetectiveGameWindow& window = *DetectiveManager::I().GameWindow();
    scenes::SceneSolver solver(pilot, window.Scene(),
                               scenes::SceneSolution::Load("stories", window.GetStory().assetName));
    solver.afterStep = [&pilot] {
        std::ignore = pilot.RunUntil([] { return !IsIn(Phase::Answered); });
        DetectiveManager::I().HideTutorialWindow();
        pilot.Wait(clickGateSeconds);
    };
    solver.afterStep();
    return solver;
}

void RegisterStoryCommands() {
    ScriptVocabulary& words = ScriptVocabulary::I();
    words.modes["stories"] = {Open, [] { return IsIn(Phase::Asking); }, Solve};
    words.values["stories.passed"] = {PassedCount};
}

} // namespace vistrel::stories
