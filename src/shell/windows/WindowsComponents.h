#pragma once

namespace vistrel {

// Lets templates name the shared widgets and effects.
void RegisterWindowsComponents();

} // namespace vistrel
