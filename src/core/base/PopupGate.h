#pragma once

#include "engine/base/Ref.h"

#include <algorithm>
#include <span>
#include <vector>

namespace vistrel {

// Open while nobody holds it. Several windows may hold it at once, and one that goes lets go, so that the back key
// can never stay dead.
class PopupGate {
public:
    void Hold(Owner holder) {
        Release(holder);
        holders.push_back(std::move(holder));
    }

    void Release(const Owner& holder) {
        std::erase_if(holders, [&](const Owner& other) { return other == holder || !other.IsAlive(); });
    }

    void ReleaseAll() { holders.clear(); }

    bool IsOpen() const { return IsOpenBut({}); }
    // Whether it would be open without those.
    bool IsOpenBut(std::span<const Owner> ignored) const {
        return std::ranges::none_of(holders, [&](const Owner& holder) {
            return holder.IsAlive() && std::ranges::find(ignored, holder) == ignored.end();
        });
    }

private:
    std::vector<Owner> holders;
};

} // namespace vistrel
