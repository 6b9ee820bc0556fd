#pragma once

namespace vistrel {
class Pilot;
}

namespace vistrel::challenge {

// Each waits for its mode to be in play, and makes so many finds through real input.
void FindTimedTargets(Pilot& pilot, int count);
void FindEndlessThings(Pilot& pilot, int count);
void FindRaceDifferences(Pilot& pilot, int count);

// Teaches scripts the modes "timed" (01, 02, 03), "endless" (any name) and "race" (its level's number). `solve` wins a
// timed level or a whole race, and plays one level of the endless mode.
void RegisterChallengeCommands();

} // namespace vistrel::challenge
