#include "shell/windows/WindowData.h"

#include "engine/scene/Node.h"

#include <stdexcept>

namespace vistrel {

void WindowContext::ThrowMissing(const std::type_info& wanted) {
    throw std::invalid_argument("it needs a " + TypeName(wanted));
}

} // namespace vistrel
