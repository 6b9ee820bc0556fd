#pragma once

// A map's description may hold a Mosaic, in place of a main picture that would be too large to keep.

#include "modes/level/Mosaic.h"

namespace vistrel {

namespace scenes {
class ClipScene;
class SceneArt;
} // namespace scenes

constexpr std::string_view sceneryKey = "scenery";

// From the value of that key. Null when it does not fit the map's pictures.
MosaicPtr ReadScenery(const Json& description, const scenes::SceneArt& art);

// Hangs each layer on the clip that is named after its order, such as "scenery_3", so that goals lie between them.
void AddScenery(const scenes::ClipScene& scene, const MosaicPtr& mosaic);

} // namespace vistrel
