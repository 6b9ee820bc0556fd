#pragma once

#include "core/base/PropConfig.h"

#include <span>
#include <string>
#include <vector>

// What the host gives away. Each text is a JSON list of {"id", "num"}, both in decimal; one with a faulty entry is
// logged and grants nothing. Everything is granted here: the windows that follow only show it.

namespace vistrel {

struct GiftItem {
    int id = 0;
    std::string num; // in decimal: museum coins may be more than an int holds
};

// Boosters, which the gift window shows.
void GrantSpecialGift(std::string_view text);
// What a gift code is worth: boosters, coins and rights. The text is of a code that was entered outside the game.
void GrantConversionCodeReward(std::string_view text);
void GrantConversionCodeReward(std::span<const GiftItem> items);
// For what nobody has just asked for: the reward window waits for a guide or a level to end.
void GrantUnasked(const std::vector<AcquirePropInfo>& items);

// The depth report of magnifiers, timers or scanners that have just been granted. Other props have none.
void ReportBoosterGain(int propID, int amount, std::string_view key, std::string_view subKey);

} // namespace vistrel
