#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

class ClassicPuzzleDragItem;
class Pilot;

// Drags the piece until its first cell is seen at that place of the world, and lets it land.
void DragPiece(Pilot& pilot, const ClassicPuzzleDragItem& piece, Vec2 world);

void RegisterPuzzleCommands();

} // namespace vistrel
