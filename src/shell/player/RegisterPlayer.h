#pragma once

namespace vistrel {

void RegisterPlayer();

} // namespace vistrel
