#pragma once

namespace vistrel {

void RegisterFindingGuides();

} // namespace vistrel
