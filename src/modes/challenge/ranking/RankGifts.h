#pragma once

#include "core/config/RaceRecords.h"
#include "engine/base/Ref.h"

namespace vistrel::challenge {

// The gifts for places in the weekly ranking. Whoever has been as good or better in this season may claim them, once.
struct RankGifts {
    static bool CanClaim(const RankGiftCfg& gifts);
    static bool IsOwnedAppearance(const Gift& gift);
    // Grants and saves them in this one frame. The answer shows them.
    static Action Claim(const std::vector<RankGiftCfg>& due, const std::string& title = {});
    // At a season's end: what has been won and not claimed is granted, and all can be won again.
    static void EndSeason();
};

} // namespace vistrel::challenge
