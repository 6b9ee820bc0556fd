#pragma once

#include "engine/base/Single.h"

#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace vistrel {

// A row of a table of timed offers: after `time` seconds, a player who has bought and watched no more than this is
// offered `itemNum` boosters for a video.
struct PriceDiscriminateInfo {
    int purchaseCount = 0;
    int ADCount = 0;
    int itemNum = 0;
    float time = 0;
};

using OfferTable = std::vector<PriceDiscriminateInfo>;

// The tables in force. The online parameters put them here; until then there are no offers.
struct OfferTables : Single<OfferTables> {
    std::optional<OfferTable> glassInfo;
    std::optional<OfferTable> scannerInfo;
};

// From an online parameter. None when it is no list; rows with a negative time or count are dropped.
std::optional<OfferTable> ParseOfferTable(std::string_view text);
// The last row that fits; null when none does.
const PriceDiscriminateInfo* FindOffer(std::span<const PriceDiscriminateInfo> table, float seconds, int purchases,
                                       int videos);
// The seconds of play after which the next offer is due, when so many have been shown.
float TimeOfOffer(std::span<const PriceDiscriminateInfo> table, int shownCount);

} // namespace vistrel
