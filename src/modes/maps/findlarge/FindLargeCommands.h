#pragma once

#include "engine/script/Pilot.h"

// Plays find-large maps through real input, for scripts and tests. On the way it does what a lesson demands, and
// accepts the prompt before an ad.

namespace vistrel::maps {

// Until the clouds have opened.
void WaitForMap(Pilot& pilot);
// That many targets, or all that are left. Those of the mini-map come last, unless it is open.
void FindOnMap(Pilot& pilot, int count);
void EnterMiniMap(Pilot& pilot);

void RegisterFindLargeCommands();

} // namespace vistrel::maps
