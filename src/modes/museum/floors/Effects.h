#pragma once

#include "engine/motion/Routine.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"
#include "modes/museum/MuseumCommon.h"

namespace vistrel::museum {

// The shimmer over a stand that has gained a level. It returns to its pool by itself.
class LevelUpEffect : public Component {
public:
    // With the number of levels that an event has given.
    void Play(TableType type, int givenLevels = 0);
};

// Plays a borrowed skeleton once, over its node.
class LoadAnim_Skeleton : public Component {
public:
    std::string animationRes;
    std::string animationName;

    // Without such a skeleton nothing happens, and the action does not run.
    void PlayAnimation(Action onComplete = {});

    template <class F> friend void Describe(F& f, LoadAnim_Skeleton& r) {
        f("animationRes", r.animationRes);
        f("animationName", r.animationName);
    }
};

// What the figure of an event walks in: its button "Btn", and a fountain "anim" of coins or flowers.
class EventRect : public Component {
public:
    // 1 is the rich guest and 2 the star. Others have no fountain.
    void PlayParticle(int type);
    void ShowAnim();

private:
    bool canShow = false;
};

// A bubble that pops up with a text and goes again. Its label is "lockTipText".
class PopTip : public Component {
public:
    void Show(std::string text, float seconds);
    void Hide();

private:
    Tween tipTween;
};

} // namespace vistrel::museum
