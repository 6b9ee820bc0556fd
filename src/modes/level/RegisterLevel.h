#pragma once

namespace vistrel {

void RegisterLevel();

} // namespace vistrel
