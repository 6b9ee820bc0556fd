#pragma once

namespace vistrel::maps {

void RegisterFindLarge();

} // namespace vistrel::maps
