/*
 * Keeps a list of live holders, and the gate is open when none is left that counts.
 */
#include "core/base/PopupGate.h"

#include <algorithm>

namespace vistrel {

void PopupGate::Hold(Owner holder) {
    // Makes a repeated Hold count once, so that one Release is enough.
    Release(holder);
    holders.push_back(std::move(holder));
}

void PopupGate::Release(const Owner& holder) {
    std::erase_if(holders, [&](const Owner& other) { return other == holder || !other.IsAlive(); });
}

void PopupGate::ReleaseAll() {
    holders.clear();
}

bool PopupGate::IsOpenBut(std::span<const Owner> ignored) const {
    return std::ranges::none_of(holders, [&](const Owner& holder) {
        // A dead holder no longer blocks, even before Release sweeps it out.
        return holder.IsAlive() && std::ranges::find(ignored, holder) == ignored.end();
    });
}

} // namespace vistrel
