#pragma once

#include "core/config/RaceRecords.h"
#include "engine/base/Ref.h"

namespace vistrel::challenge {

// The gifts for places in the weekly ranking. Whoever stands there or higher may claim them, once.
struct RankGifts {
    static bool CanClaim(const RankGiftCfg& gifts);
    static bool IsOwnedAppearance(const Gift& gift);
    // Grants and saves them in this one frame. The answer shows them.
    static Action Claim(const RankGiftCfg& gifts);
};

} // namespace vistrel::challenge
