#pragma once

namespace vistrel {

// Lets templates name the components of this folder.
void RegisterPlayerComponents();

} // namespace vistrel
