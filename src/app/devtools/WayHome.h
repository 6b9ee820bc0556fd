#pragma once

namespace vistrel {

class Pilot;

// Leaves whatever is open by the buttons that a player would choose, else by the back key, until the menu takes taps.
// It calls lessons off instead of following them. False when there is no such way.
[[nodiscard]] bool FindWayHome(Pilot& pilot);

} // namespace vistrel
