#pragma once

namespace vistrel {

void RegisterFinding();

} // namespace vistrel
