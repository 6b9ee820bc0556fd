#pragma once

namespace vistrel {

// Teaches scripts to open, solve and check the levels of this room's modes.
void RegisterFindingCommands();

} // namespace vistrel
