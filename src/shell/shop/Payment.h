#pragma once

namespace vistrel {

// A button that takes a magnifier. For one that takes a video, see VideoOffer.
struct Payment {
    // For getting on to another level. False when the player has none.
    static bool SpendMagnifier();
};

} // namespace vistrel
