#pragma once

#include "scenes/Scene.h"

namespace vistrel::tools {

// Reads the fix game's sentences `pair GOAL with PART`, of which every goal needs one.
void PairGoals(Scene& scene);

} // namespace vistrel::tools
