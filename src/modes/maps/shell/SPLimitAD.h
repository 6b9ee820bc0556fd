#pragma once

#include "core/base/SubGameType.h"
#include "engine/motion/Tween.h"
#include "modes/maps/shell/UIBase1.h"

namespace vistrel::maps {

// A badge that drops in now and then and offers magnifiers for a video. Its template is "maps/freeSp". The mode's
// GetSpAni shows the reward.
class SPLimitAD : public UIBase1 {
public:
    static constexpr float WaitTime = 7.5f;

    void InitAD(SubGameType gameType);
    // Starts the countdown again, with `resetCount` for a new level.
    void CheckInterval(bool resetCount = false);
    // The mode calls it each frame in which the countdown is to run.
    void Step();
    // `time` decides how many magnifiers it offers.
    void Show(bool isShow, float time);
    void TryAddShowCount() { ++m_totalCount; }

private:
    using UIBase1::Show;
    void OnTap();

    SubGameType m_gameType = SubGameType::FindLarge;
    float m_adInterval = 0; // 0: not counting
    float m_timer = 0;
    int m_spNum = 0;
    int m_totalCount = 0;
    float posY = 0;
    Tween motion;
};

} // namespace vistrel::maps
