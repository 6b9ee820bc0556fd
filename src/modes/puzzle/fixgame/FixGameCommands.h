#pragma once

namespace vistrel {

void RegisterFixGameCommands();

} // namespace vistrel
