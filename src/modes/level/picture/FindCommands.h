#pragma once

namespace vistrel {

class Pilot;

// Waits until a picture level is in play, then taps that many of its open targets as a player would.
// Throws std::runtime_error when it has too few, or a tap finds nothing.
void FindTargets(Pilot& pilot, int count);
void FindAllTargets(Pilot& pilot);

// Asks for the magnifier on the first open target: by its button where the level has one, else by the target's entry.
void AskForHint(Pilot& pilot);

// Adds `find N`, `find all` and `hint`.
void RegisterFindCommands();

} // namespace vistrel
