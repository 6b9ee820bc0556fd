#pragma once

#include "engine/scene/Component.h"
#include "modes/challenge/timed/TimedLevels.h"
#include "modes/level/lists/AdditionLevelRole.h"
#include "shell/ads/VideoOffer.h"

namespace vistrel::challenge {

// The card of a limited-time level among those of the decode panel. A video or a magnifier unlocks it.
class AdditionLevelItem : public Component, public IAdditionLevelItem {
public:
    // It may be told before it has woken.
    void Show(int cardIndex) override;
    bool IsPassed() const override;

    void Wake() override;

private:
    const TimedLevel& Level() const { return timedLevels[index]; }
    void RefreshTexts() const;
    void RefreshStar() const;
    void RefreshMuseumGate() const;
    VideoOffer Video() const;
    void OnOpenButtonClick();
    void OfferMagnifier(Action refresh) const;

    int index = 0;
    std::shared_ptr<LimitTimeLevelInfo> info;
};

} // namespace vistrel::challenge
