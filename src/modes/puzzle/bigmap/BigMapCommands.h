#pragma once

namespace vistrel {

class BigMapClip;
class Pilot;

// Drags the open map until that goal is in reach, and taps it. Throws std::runtime_error when that finds nothing.
void FindOnBigMap(Pilot& pilot, const BigMapClip& goal);

// Teaches scripts the mode "bigmap".
void RegisterBigMapCommands();

} // namespace vistrel
