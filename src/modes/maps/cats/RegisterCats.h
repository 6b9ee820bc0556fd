#pragma once

namespace vistrel::maps {

void RegisterCats();

} // namespace vistrel::maps
