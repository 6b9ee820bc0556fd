#pragma once

namespace vistrel::museum {

// Teaches scripts the command `sweep FLOOR`, which drags a finger over the coins that lie there, and these values:
//
//     museum.floors       the highest open floor
//     museum.level:KEY    the level of a stand, by its key, such as 1101
//     museum.won          setting it gives the player all that the first so many decode levels hold
//     museum.furnished    setting it opens so many floors, with every stand open and filled at the top level
void RegisterMuseumCommands();

// Does what setting `museum.furnished` does.
void FurnishMuseum(int floors);

} // namespace vistrel::museum
