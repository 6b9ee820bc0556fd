#pragma once

#include "engine/base/Ref.h"

#include <span>
#include <vector>

namespace vistrel {

// Open while nobody holds it. Several windows may hold it at once, and one that goes lets go, so that the back key
// can never stay dead.
class PopupGate {
public:
    void Hold(Owner holder);
    void Release(const Owner& holder);
    void ReleaseAll();

    bool IsOpen() const { return IsOpenBut({}); }
    // Whether it would be open without those.
    bool IsOpenBut(std::span<const Owner> ignored) const;

private:
    std::vector<Owner> holders;
};

} // namespace vistrel
