#pragma once

namespace vistrel::maps {

void RegisterAIMaps();

} // namespace vistrel::maps
