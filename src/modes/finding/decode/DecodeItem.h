#pragma once

#include "core/base/ABTests.h"
#include "modes/level/lists/LevelItemData.h"
#include "modes/level/lists/TimedLevelCard.h"

#include <string>

namespace vistrel {

class Label;

// The card of a level in the decode panel. A level that the museum opens says so, and offers a video instead.
class DecodeItem : public TimedLevelCard {
public:
    DecodeItem();

    // What paying for that level does: it unlocks one that the museum would open, and else ends the running wait.
    static void RealEarlyAcquire(int levelID);
    // Whether the free levels that are still waiting for their turn are listed, with a lock.
    static constexpr bool ShowsWaitingLevels() {
        return ABTest_012::ContainDecodeThirdChUnlcok_2() || ABTest_012::ContainOptimizedNoAds2();
    }

    void Wake() override;

private:
    void RefreshDisplay() override;
    void RefreshMuseumDisplay();
    void PlayButtonOnClick() override;
    void Acquire(const std::string& assetName) override;
    void AcquireEarly() override;

    Node* m_MuseumMask = nullptr;
    Label* m_MuseumText = nullptr;
};

} // namespace vistrel
