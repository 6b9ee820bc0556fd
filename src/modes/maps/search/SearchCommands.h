#pragma once

#include "engine/script/Pilot.h"
#include "modes/maps/search/SearchModule.h"
#include "modes/maps/shell/MapRects.h"

namespace vistrel::maps {

// Taps a point of the map, after putting the camera where nothing of the interface covers it. Throws when it cannot.
void TapOnMap(Pilot& pilot, MapModuleBase& mode, Vec2 world, bool slips = true);
// Does what the open steps of the guide ask, and accepts an ad prompt.
void ClearTheView(Pilot& pilot, SearchModule& mode);
// Taps that many targets. A free magnifier brings out those that are unseen.
void FindTargets(Pilot& pilot, SearchModule& mode, int count);
// Taps the picture far from every target. Only a still finger makes a mistake there.
void TapBesideTargets(Pilot& pilot, SearchModule& mode);

// Teaches scripts `level NAME ASSET`, `solve`, `NAME.find COUNT` and `NAME.miss`.
void RegisterSearchCommands(const std::string& name, SubGameType gameType,
                            std::function<void(const std::string& asset)> enter);

} // namespace vistrel::maps
