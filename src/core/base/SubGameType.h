#pragma once

namespace vistrel {

// The games that run on their own beside the level windows: the maps, and the second detective game.
enum class SubGameType { FindLarge, MiniMap, BlackWhite, AI, AI_Replay, Detective };

} // namespace vistrel
