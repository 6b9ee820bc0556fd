#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

class ClassicPuzzleDragItem;
class Pilot;

// Drags the piece by its first cell until the finger is at that place of the world, and lets it land.
void DragPiece(Pilot& pilot, const ClassicPuzzleDragItem& piece, Vec2 world);

void RegisterPuzzleCommands();

} // namespace vistrel
