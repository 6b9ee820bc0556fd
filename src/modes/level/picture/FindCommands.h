#pragma once

namespace vistrel {

class Pilot;

// Waits until a picture level is in play, then taps that many of its open targets as a player would.
// Throws std::runtime_error when it has too few, or a tap finds nothing.
void FindTargets(Pilot& pilot, int count);
void FindAllTargets(Pilot& pilot);

// Adds `find N` and `find all`.
void RegisterFindCommands();

} // namespace vistrel
