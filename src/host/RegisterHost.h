#pragma once

namespace vistrel {

void RegisterHost();

} // namespace vistrel
