#pragma once

#include "core/base/PropConfig.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

#include <optional>

namespace vistrel {

class Image;
class Label;

// The task window's counter of timer or magnifier fragments. It is hidden for a player whose tasks give none.
class FragmentQuantity : public Component {
public:
    enum FragmentType { Timer = 0, Glass = 1 };

    int m_FragmentType = Timer;

    // 0 when its kind has no prop for this player.
    int GetPropID() const;
    // The animated form composes a full set when the bar has run. A set that is there before waits for that.
    void Refresh(bool immediately);
    // Turns one full set of that prop into what it makes. Answers the booster, if that is what it was.
    static std::optional<AcquirePropInfo> CheckHasUnlockItem(const PropConfig& target);

    void Wake() override;
    void OnEnable() override;

    template <class F> friend void Describe(F& f, FragmentQuantity& r) { f("m_FragmentType", r.m_FragmentType); }

private:
    void SetProcess(float quantity) const;

    Image* Fill = nullptr;
    Label* Process = nullptr;
    const PropConfig* _propConfig = nullptr;
    int _lastQuantity = 0;
    Tween process;
};

} // namespace vistrel
