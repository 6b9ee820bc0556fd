#pragma once

namespace vistrel {

// Adds `clock +SECONDS`, and the values "magnifiers", "timers", "scanners", "coins", "prop:ID" and "preference:KEY"
// (a whole number), to the play language.
void RegisterPlayerCommands();

} // namespace vistrel
