#pragma once

namespace vistrel {

void RegisterMenu();

} // namespace vistrel
