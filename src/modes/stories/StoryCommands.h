#pragma once

#include "modes/scenes/solver/SceneSolver.h"

namespace vistrel::stories {

// For the story that is in play. It closes the tutorial, and waits for each stamp.
scenes::SceneSolver StorySolver(Pilot& pilot);

// Teaches scripts `level stories ASSET`, `solve` and the value "stories.passed".
void RegisterStoryCommands();

} // namespace vistrel::stories
