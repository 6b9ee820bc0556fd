#pragma once

#include "picture/Svg.h"
#include "scenes/Scene.h"

namespace vistrel::tools {

// Cuts a drawing into the rooms and clips of a scene. An element becomes a clip when the script has its id as a word,
// or when it moves by itself.
void CutDrawing(const Svg& svg, std::span<const Sentence> script, Scene& scene);

} // namespace vistrel::tools
