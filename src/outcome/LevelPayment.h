#pragma once

#include "engine/base/Ref.h"

#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

// The two ways to pay for getting on to another level, with their reports.
struct LevelPayment {
    // Reports that a video button is on show. False when the host has no video ready.
    static bool OfferVideo(std::string_view adId);
    // A refusal is reported after `onRefused`, and the player is told.
    static void AskForVideo(int videoName, std::string_view adId, std::vector<std::string> moreContexts = {},
                            const Action& onRefused = {});
    // False when the player has none.
    static bool SpendMagnifier();
};

} // namespace vistrel
