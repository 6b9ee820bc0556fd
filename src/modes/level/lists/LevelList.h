#pragma once

// What the lists of all modes do with their levels.

#include "core/config/LevelRecords.h"
#include "modes/level/lists/LevelItemData.h"

#include <span>
#include <string_view>
#include <vector>

namespace vistrel {

class LevelGrid;
struct IncentiveVideoMessage;

// The levels of a table, or of one of its chapters, with their saved progress.
std::vector<LevelItemData> ReadLevels(std::span<const NormalLevelConfig> table, std::string_view group,
                                      int chapterID = 0);

// Scrolls to the first level that is open and not passed. With more open levels than `mostWithoutTopButton`, the way
// back to the top is offered afterwards.
void MoveToNextLevel(LevelGrid& grid, std::span<const LevelItemData> levels, int mostWithoutTopButton);

// Enters the level that a video of the unlock window has opened, if it is among these. A video may come late: by then
// the player may have turned to another window, which stays.
void EnterLevelOfVideo(const IncentiveVideoMessage& video, std::span<const LevelItemData> levels);

} // namespace vistrel
