#include "shell/windows/effects/EffectManager.h"

#include "engine/scene/Templates.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/effects/EffectAnim.h"

namespace vistrel {
namespace {

constexpr int starType = 1;
constexpr int trailStars = 20;
constexpr int burstStars = 7;
constexpr float burstRadius = 100;

template <class Effect, class... Settings> Effect& TakeFree(std::vector<Ref<Effect>>& pool, Settings... settings) {
    std::erase_if(pool, [](const Ref<Effect>& effect) { return !effect; });
    const auto free = std::ranges::find_if(pool, [](const Ref<Effect>& effect) { return effect->CanShow(); });
    if (free != pool.end())
        return **free;
    Node& node = Templates::I().Instantiate("UIPrefab/EffectAnim/" + TypeName(typeid(Effect)),
                                            UICenterMasterManager::I().UINormalWindowRoot());
    Effect& effect = *node.GetAll<Effect>().at(0);
    effect.Init(settings...);
    pool.emplace_back(effect);
    return effect;
}

template <class Effect> void DestroyAll(std::vector<Ref<Effect>>& pool) {
    for (const Ref<Effect>& effect : std::exchange(pool, {}))
        if (effect) {
            effect->Hide();
            effect->GetNode().Destroy();
        }
}

Action OwnedBy(Owner owner, Action action) {
    return action ? Action(WhileAlive(std::move(owner), std::move(action))) : Action();
}

} // namespace

void EffectManager::PlayStarMoveParticle(Vec2 start, Vec2 target, Owner owner, Action onComplete) {
    TakeFree(starMoveAnimList, starType, trailStars)
        .Show(start, target, OwnedBy(std::move(owner), std::move(onComplete)));
}

void EffectManager::PlayStarBoomParticle(Vec2 position, Owner owner, Action onComplete) {
    TakeFree(starBoomAnimList, starType, burstStars, burstRadius)
        .Show(position, OwnedBy(std::move(owner), std::move(onComplete)));
}

void EffectManager::Clear() {
    DestroyAll(starBoomAnimList);
    DestroyAll(starMoveAnimList);
}

} // namespace vistrel
