#pragma once

#include "core/reports/AdjustHelper.h"
#include "engine/base/Ref.h"
#include "shell/ads/LimitTimeAD.h"

namespace vistrel {

// The timed offers of boosters for a video, in one play of a level. They show on the badge of its window.
class LevelOffers : public Object {
public:
    explicit LevelOffers(LimitTimeAD& badge) : limitTimeAD(badge) {}

    // For a new play. `level` is its short label in reports, and `event` what the older ones are made from.
    void Begin(LimitTimeAD::Type type, std::string level, AdjustHelper::ADEvent_Old event);
    // One frame of play. `mayForce` lets the offer come that some stores force on the player.
    void Step(bool mayForce);
    // Makes no more of them in this play. Only the one that some stores force on the player may still come.
    void Stop() { canShowLimitAD = false; }
    void PostponeForcedOffer() { forcedOfferTimer = 0; }
    void Hide() const { limitTimeAD.Hide(); }

private:
    LimitTimeAD& limitTimeAD;
    std::string level;
    AdjustHelper::ADEvent_Old event;
    bool canShowLimitAD = false;
    float limitADTimer = 0;
    float forcedOfferTimer = 0;
};

} // namespace vistrel
