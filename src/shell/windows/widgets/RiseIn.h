#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"
#include "engine/ui/CanvasGroup.h"

namespace vistrel {

// How a list of levels enters: it fades in while it rises from below to y = 0.
inline Tween RiseIn(Owner owner, Node& list) {
    constexpr float distance = 1000;
    constexpr float seconds = 0.3f;
    CanvasGroup& group = list.GetOrAdd<CanvasGroup>();
    group.alpha = 0;
    list.SetY(-distance);
    return tween::Sequence(std::move(owner))
        .Append(tween::MoveY(list, 0, seconds).SetEase(Ease::OutCubic))
        .Join(tween::Fade(group, 1, seconds));
}

} // namespace vistrel
