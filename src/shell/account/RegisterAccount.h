#pragma once

namespace vistrel {

void RegisterAccount();

} // namespace vistrel
