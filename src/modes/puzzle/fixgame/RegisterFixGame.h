#pragma once

namespace vistrel {

void RegisterFixGame();

} // namespace vistrel
