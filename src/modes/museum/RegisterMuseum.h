#pragma once

namespace vistrel {

void RegisterMuseum();

} // namespace vistrel
