#pragma once

#include "languages/Translations.h"
#include "pipeline/Job.h"

namespace vistrel::tools {

// Whether a level lies in the folder of a game that plays scenes.
bool IsScene(const fs::path& level);

// All the files that a scene is made of, but for the kit.
std::vector<fs::path> ListSceneInputs(const fs::path& drawing);

// The English hints and other texts of a scene, without a look at its drawing.
std::vector<LevelText> ListSceneTexts(const fs::path& level);

// Writes the scene's bundle, its preview and its solution.
void BuildScene(const fs::path& level, const Translations& translations, Outputs& outputs);

// Writes one picture of every room as it begins and as it ends, and prints the numbers of the goals. Beside it,
// NAME.taps.png has the rectangles that take taps.
void PreviewScene(const fs::path& level, fs::path output);

} // namespace vistrel::tools
