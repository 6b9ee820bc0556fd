#pragma once

#include "windows/contexts/OfferContexts.h"

namespace vistrel {

// The reward window, to those who have more to show while it is open.
class IAcquireItemWindow {
public:
    // Appends the items, and runs that callback after its own. False when it is already closing.
    virtual bool Enqueue(const AcquireContextData& more) = 0;

protected:
    ~IAcquireItemWindow() = default;
};

} // namespace vistrel
