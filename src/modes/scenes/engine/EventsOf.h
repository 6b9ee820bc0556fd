#pragma once

#include "modes/scenes/format/Script.h"

#include <ranges>

namespace vistrel::scenes {

// The events of one kind in a clause, in their order.
inline auto EventsOf(Clause& clause, ActionType kind) {
    return clause.events | std::views::filter([kind](const ZuEvent& event) { return event.actionType == kind; });
}

} // namespace vistrel::scenes
