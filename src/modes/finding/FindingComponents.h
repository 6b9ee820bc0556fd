#pragma once

namespace vistrel {

// Lets templates name the views of the picture levels.
void RegisterFindingComponents();

} // namespace vistrel
