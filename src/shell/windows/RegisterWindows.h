#pragma once

namespace vistrel {

void RegisterWindows();

} // namespace vistrel
