#pragma once

#include "engine/scene/Templates.h"

namespace vistrel {

// The instances of one kind of EffectAnim. A free one is used again before another is made.
template <class Effect> class EffectPool {
public:
    // The parent and the arguments of Init are for a new one.
    template <class... Settings> Effect& TakeFree(Node& parent, Settings... settings) {
        std::erase_if(effects, [](const Ref<Effect>& effect) { return !effect; });
        const auto free = std::ranges::find_if(effects, [](const Ref<Effect>& effect) { return effect->CanShow(); });
        if (free != effects.end())
            return **free;
        Node& node = Templates::I().Instantiate("UIPrefab/EffectAnim/" + TypeName(typeid(Effect)), parent);
        Effect& effect = *node.GetAll<Effect>().at(0);
        effect.Init(settings...);
        effects.emplace_back(effect);
        return effect;
    }

    void DestroyAll() {
        for (const Ref<Effect>& effect : std::exchange(effects, {}))
            if (effect) {
                effect->Hide();
                effect->GetNode().Destroy();
            }
    }

private:
    std::vector<Ref<Effect>> effects;
};

} // namespace vistrel
