#pragma once

#include "engine/base/Single.h"

#include <utility>

namespace vistrel {

// Lets one tap through and then none for a moment, so that a double tap does not open two windows.
class ClickGate : public Single<ClickGate> {
public:
    static constexpr float interval = 0.3f;

    bool Pass() { return std::exchange(open, false); }

    // The hub calls it every frame.
    void Advance(float seconds) {
        if (!open && (closedSeconds += seconds) > interval) {
            open = true;
            closedSeconds = 0;
        }
    }

private:
    bool open = true;
    float closedSeconds = 0;
};

} // namespace vistrel
