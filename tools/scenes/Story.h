#pragma once

#include "scenes/SceneFiles.h"

namespace vistrel::tools {

// Reads the `question` sentences of a detective story, and gives its bundle the shape that the stories' loader reads.
void FinishStory(Scene& scene, SceneFiles& files);

} // namespace vistrel::tools
