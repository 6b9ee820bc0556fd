#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

namespace vistrel {

class Button;

// The panel of one mode, as the menu sees it. Its node fills the room between the menu's bars.
class BaseMenuRect : public Component {
public:
    static constexpr float usualStopInterval = 0.1f;
    static constexpr float moveSeconds = 0.3f;

    // Whether the next show may scroll to the level that is to be played.
    bool needMove = true;

    // Rises into view. Every entry of the menu calls it, also after a change of language.
    virtual void Show(Action onComplete);
    virtual void Hide();
    // After Hide, when the whole menu goes.
    virtual void DestroyUnUseRes() {}
    // Another sub-game begins.
    virtual void ReleaseList() {}

    virtual void MoveToFirstUnlockItem() {}
    // The decode panel scrolls to a level, or to one of its limited-time levels by its index, and then runs the action.
    virtual void MoveToTargetSite(int /*levelID*/, Action onComplete) { Invoke(onComplete); }
    virtual void MoveToTargetAdditionLevel(int /*index*/, Action onComplete) { Invoke(onComplete); }
    virtual void MoveToFirstLimitLevelItem() {}
    // For the guides.
    virtual void AllowScrolling(bool /*allow*/) {}
    virtual Button* GetFirstPlayBtn() const { return nullptr; }
    virtual void UnlockAllADLevel() {}

    // True: it is not hidden before it is shown again.
    virtual bool StaysOnReentry() const { return false; }
    // For how many seconds the bottom bar rests after this panel has been left.
    virtual float StopInterval() const { return usualStopInterval; }

private:
    Tween entry;
};

} // namespace vistrel
