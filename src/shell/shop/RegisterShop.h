#pragma once

namespace vistrel {

void RegisterShop();

} // namespace vistrel
