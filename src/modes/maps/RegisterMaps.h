#pragma once

namespace vistrel::maps {

void RegisterMaps();

} // namespace vistrel::maps
