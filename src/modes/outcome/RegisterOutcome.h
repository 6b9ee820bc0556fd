#pragma once

namespace vistrel {

void RegisterOutcome();

} // namespace vistrel
