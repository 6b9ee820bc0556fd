#pragma once

#include "engine/skeleton/Skeleton.h"
#include "shell/windows/effects/EffectAnim.h"

namespace vistrel::maps {

// The burst is the game's own; its template here is "maps/boom". Every skeleton on a canvas obeys the masks above it.
using vistrel::BoomAnim;
using SkeletonMask = Skeleton;

// A trail of stars that runs from one point of the interface to another. Its template is "maps/StarMove".
class StarMoveAnim : public EffectAnim {
public:
    float flyTime = 0.35f;

    // Keeps the stars that it has, if they are more.
    void Init(int type = 1, int itemNum = 20);
    // In world units. `onHidden` runs when the trail has faded.
    void Show(Vec2 startPos, Vec2 targetPos, Action onArrival = {}, Action onHidden = {});

private:
    void DropStar(size_t index, Vec2 at);
};

} // namespace vistrel::maps
