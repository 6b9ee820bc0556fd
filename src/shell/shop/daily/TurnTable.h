#pragma once

#include "core/base/OnlineParams.h"
#include "core/base/PropConfig.h"

#include <optional>

namespace vistrel {

// The rules of the prize wheel. A spin is paid and granted here, before any wheel turns.
struct TurnTable {
    static constexpr int slotCount = 6;
    static constexpr int starTurnCost = 6;

    struct Prize {
        int slot = 0;                       // counted from 0
        std::vector<AcquirePropInfo> infos; // the prize, and then the magnifiers that its fragments have completed
    };

    // The prizes for the next spin, from the stored event. There are none without an event.
    static std::optional<TurnTableConfig> CurrentSlots();
    // Whether the set has a known prop, an amount and a weight for every slot. What is wrong is logged.
    static bool Fits(const TurnTableConfig& slots);
    // Draws a slot of a set that fits, grants its prize and counts the spin.
    static Prize GetReward(const TurnTableConfig& slots);
};

} // namespace vistrel
