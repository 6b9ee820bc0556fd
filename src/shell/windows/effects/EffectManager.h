#pragma once

#include "core/base/ZuSingleton.h"
#include "shell/windows/effects/EffectPool.h"

namespace vistrel {

class BoomAnim;
class MoveAnim;

// Plays the star effects of the level windows in front of them, from pools. Positions are in world units.
// Effects are only for show: a cleared one never runs its action, so record a find before you celebrate it.
class EffectManager : public ZuSingleton<EffectManager> {
public:
    // The action runs when the star arrives. A picture may fly in its place.
    void PlayStarMoveParticle(Vec2 start, Vec2 target, Owner owner = Owner::None(), Action onComplete = {},
                              SpritePtr picture = nullptr, Vec2 pictureSize = {});
    void PlayStarBoomParticle(Vec2 position, Owner owner = Owner::None(), Action onComplete = {});
    // Stops and destroys them all.
    void Clear();

private:
    EffectPool<BoomAnim> starBoomAnimList;
    EffectPool<MoveAnim> starMoveAnimList;
};

} // namespace vistrel
