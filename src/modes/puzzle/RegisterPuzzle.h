#pragma once

namespace vistrel {

void RegisterPuzzle();

} // namespace vistrel
