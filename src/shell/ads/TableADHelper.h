#pragma once

#include "core/base/PlAreaID.h"
#include "engine/base/Ref.h"
#include "shell/ads/IncentiveVideo.h"

namespace vistrel {

// The interstitial between two screens.
class TableADHelper {
public:
    // The ways out of a level.
    enum Exit { NextStage = 1, Replay = 2, ReturnMenu = 3, ReturnArt = 4, StageList = 5 };

    // Empty for any other number.
    static std::string GetADID(int exit);
    static int GetScenID(PlAreaID area) { return GetAreaInfo(area).adScene; }

    // The continuation runs exactly once: at once when there is no ad, else after it and after the offer to remove
    // ads that follows the first two. It has no owner, so it holds its window by a Ref.
    static void ShowAdIns(std::string_view adId, int sceneId, std::string_view scene, Action continuation = {});
};

} // namespace vistrel
