#include "outcome/guides/Guides.h"

namespace vistrel {

Guide FindGuide(int) {
    return nullptr;
}

} // namespace vistrel
