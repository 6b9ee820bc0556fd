#pragma once

#include <string_view>

namespace vistrel {

struct LevelMode;

// For a level that a list or a video opens, and not play: saves it, and counts it for the mode's task.
void OpenLevel(const LevelMode& mode, std::string_view assetName);

} // namespace vistrel
