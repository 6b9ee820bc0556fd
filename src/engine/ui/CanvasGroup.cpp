#include "engine/ui/CanvasGroup.h"

namespace vistrel {

bool CanvasGroup::IsInteractable(const Node& node) {
    for (const Node* above = &node; above; above = above->Parent())
        if (const auto* group = above->Get<CanvasGroup>(); group && group->IsEnabled() && !group->interactable)
            return false;
    return true;
}

Tween tween::Fade(CanvasGroup& group, float alpha, float seconds) {
    const auto get = [&group] { return group.alpha; };
    const auto set = [&group](float value) { group.alpha = value; };
    return To(group.GetNode(), get, set, alpha, seconds).EndsWith(group);
}

} // namespace vistrel
