#pragma once

namespace vistrel {

// Adds the guides that know their level window only by its role: differences, the race, endless and the big map.
void RegisterLevelGuides();

} // namespace vistrel
