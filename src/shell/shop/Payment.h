#pragma once

#include "core/reports/AdjustHelper.h"
#include "engine/base/Ref.h"

#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

// The two ways to pay without money, with their reports.
struct Payment {
    // Reports that a video button is on show. False when the host has no video ready.
    static bool OfferVideo(std::string_view adId);
    // False for a refusal, which is reported after `onRefused`; the player is told.
    static bool AskForVideo(int videoName, std::string_view adId, std::vector<std::string> moreContexts = {},
                            const Action& onRefused = {}, std::string_view layer = "0");
    // The same, with the reports of the older format. The contexts are the ad's id, that event and `subject`.
    static bool AskForVideo(int videoName, std::string_view adId, const AdjustHelper::ADEvent_Old& event,
                            std::string subject);
    // For getting on to another level. False when the player has none.
    static bool SpendMagnifier();
};

} // namespace vistrel
