#pragma once

namespace vistrel {

// The debug window, the test window and the test scenes. Nothing leads to them without the setting "developer.tools".
void RegisterDeveloperTools();

} // namespace vistrel
