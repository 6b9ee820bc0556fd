#pragma once

#include "modes/scenes/format/Script.h"

namespace vistrel::scenes {

class ClipScene;

// A gesture begins.
void StartAdditionActions(ZuEvent& event);
// Hands each continuous action of the event the amount by which its gesture has gone on.
void FeedAdditionActions(ClipScene& scene, ZuEvent& event, float value);

} // namespace vistrel::scenes
