#pragma once

#include "modes/scenes/solver/SceneSolver.h"

namespace vistrel {

// For the level that is in play.
scenes::SceneSolver DecodeSolver(Pilot& pilot);

// Teaches scripts the mode "decode".
void RegisterDecodeCommands();

} // namespace vistrel
