#pragma once

namespace vistrel {

void RegisterFixGameGuides();

} // namespace vistrel
