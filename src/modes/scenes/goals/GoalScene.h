#pragma once

// What the windows share that play a scene for its goals, between a top bar and a tray.

#include "modes/scenes/format/SceneLevel.h"

namespace vistrel::scenes {

// The scale at which the part of a scene that every screen must show fits between the bars.
float ScaleBetweenBars(float bannerHeight);

// Empty, with an error in the log, for a description that is broken or has no goal.
std::optional<SceneLevel> ReadPlayableLevel(const Json& description, const Dialect& dialect, std::string_view name);

} // namespace vistrel::scenes
