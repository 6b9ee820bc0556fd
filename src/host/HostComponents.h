#pragma once

namespace vistrel {

void RegisterHostComponents();

} // namespace vistrel
