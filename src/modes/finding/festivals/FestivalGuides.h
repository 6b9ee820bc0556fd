#pragma once

namespace vistrel {

// The guides that point at the menu's festival entrances.
void RegisterFestivalGuides();

} // namespace vistrel
