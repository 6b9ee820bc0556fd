/*
 * Plays star flights and bursts by taking a free effect from a pool, or a new one under the normal
 * window root, and calling its Show.
 */
#include "shell/windows/effects/EffectManager.h"

#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/effects/EffectAnim.h"

namespace vistrel {
namespace {

constexpr int starType = 1;
constexpr int trailStars = 20;
constexpr int burstStars = 7;
constexpr float burstRadius = 100;

Node& Parent() {
    return UICenterMasterManager::I().UINormalWindowRoot();
}

Action OwnedBy(Owner owner, Action action) {
    // An empty action stays empty, since a wrapper round it would count as set.
    return action ? Action(WhileAlive(std::move(owner), std::move(action))) : Action();
}

} // namespace

void EffectManager::PlayStarMoveParticle(Vec2 start, Vec2 target, Owner owner, Action onComplete, SpritePtr picture,
                                         Vec2 pictureSize) {
    // The action is passed as onArrival, so it runs before the trail has faded, while the effect
    // is still busy and the pool can't hand it out again.
    starMoveAnimList.TakeFree(Parent(), starType, trailStars)
        .Show(start, target, OwnedBy(std::move(owner), std::move(onComplete)), {}, std::move(picture), pictureSize);
}

void EffectManager::PlayStarBoomParticle(Vec2 position, Owner owner, Action onComplete) {
    starBoomAnimList.TakeFree(Parent(), starType, burstStars, burstRadius)
        .Show(position, OwnedBy(std::move(owner), std::move(onComplete)));
}

void EffectManager::Clear() {
    starBoomAnimList.DestroyAll();
    starMoveAnimList.DestroyAll();
}

} // namespace vistrel
