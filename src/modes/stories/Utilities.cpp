#include "modes/stories/Utilities.h"

#include "core/base/Debuger.h"
#include "engine/input/Input.h"
#include "modes/scenes/engine/ZuTrigger.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::stories::utility {

Node* UiHitted(Vec2 screenPixel, int index) {
    for (Node* hit : Input::I().RayCast(screenPixel))
        if (hit->Get<scenes::ZuTrigger>() && index-- == 0)
            return hit;
    return nullptr;
}

// Spares: nothing in the game calls these.
Node* FindDeepChild(const Node& root, std::string_view name) {
    Node* child = root.Find(name);
    return child ? child : root.FindBelow(name);
}

void AddChildToTarget(Node& target, Node& child) {
    child.SetParent(target);
    child.SetScale(1);
    child.SetLocalPosition({});
    child.SetEuler({});
    child.SetLayers(target.layer);
}

int GetNumByWeight(std::span<const int> numbers, std::span<const int> weights) {
    if (numbers.empty() || numbers.size() != weights.size()) {
        Debuger::LogError("Vexel:GameUtility:GetNumByWeight:参数不正确！ ", numbers.size(), " numbers, ",
                          weights.size(), " weights");
        return -1;
    }
    return numbers[GameUtility::GetIndexByWeight(weights)];
}

} // namespace vistrel::stories::utility
