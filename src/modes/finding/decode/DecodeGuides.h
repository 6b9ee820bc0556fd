#pragma once

namespace vistrel {

// Adds the guides of the decode levels "01" and "60".
void RegisterDecodeGuides();

} // namespace vistrel
