#pragma once

namespace vistrel {

class Node;
class Pilot;

// Whether a tap on the node's middle would reach it.
bool IsInReach(const Node& node);

// Leaves whatever is open by the buttons that a player would choose, else by the back key, until the menu takes taps.
// It calls lessons off instead of following them. False when there is no such way.
[[nodiscard]] bool FindWayHome(Pilot& pilot);

} // namespace vistrel
