#pragma once

namespace vistrel {

// Teaches scripts the modes "halloween" and "christmas".
void RegisterFestivalCommands();

} // namespace vistrel
