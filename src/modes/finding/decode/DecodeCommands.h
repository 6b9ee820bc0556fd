#pragma once

namespace vistrel {

// Teaches scripts the mode "decode".
void RegisterDecodeCommands();

} // namespace vistrel
