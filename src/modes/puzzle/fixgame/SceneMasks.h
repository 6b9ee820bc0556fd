#pragma once

#include "modes/scenes/engine/ClipScene.h"

namespace vistrel {

// A page may be made of an upper and a lower picture, each in a mask with a border. This turns those clips into masks,
// and lets them grow into the room that a tall screen has within the scene's content rectangle. Other pages stay as
// they are.
void AdaptContentSize(const scenes::ClipScene& scene, const scenes::SceneLevel& level);

} // namespace vistrel
