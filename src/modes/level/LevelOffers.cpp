#include "modes/level/LevelOffers.h"

#include "engine/base/Time.h"

namespace vistrel {

void LevelOffers::Begin(LimitTimeAD::Type type, std::string newLevel, AdjustHelper::ADEvent_Old newEvent) {
    level = std::move(newLevel);
    event = std::move(newEvent);
    canShowLimitAD = true;
    limitADTimer = 0;
    forcedOfferTimer = 0;
    limitTimeAD.Init(type, this, [this] { Stop(); });
}

void LevelOffers::Step(bool mayForce) {
    constexpr float forcedOfferSeconds = 30;
    if (canShowLimitAD) {
        canShowLimitAD = limitTimeAD.Tick(limitADTimer, level, event);
    } else if (mayForce && !limitTimeAD.showedHuawei) {
        forcedOfferTimer += Time::Delta();
        if (forcedOfferTimer >= forcedOfferSeconds)
            limitTimeAD.ForceShowReward(LimitTimeAD::StoreChannel);
    }
}

} // namespace vistrel
