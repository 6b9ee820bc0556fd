#pragma once

namespace vistrel {

void RegisterGuides();

} // namespace vistrel
