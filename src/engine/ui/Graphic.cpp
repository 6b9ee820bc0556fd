#include "engine/ui/Graphic.h"

namespace vistrel {

Affine Graphic::DrawnToWorld() const {
    const Node& node = GetNode();
    return node.IsMirrored() && !Flips() ? node.World() * Affine::Reflection(LocalRect().Center().x) : node.World();
}

Tween tween::Tint(Graphic& graphic, Color color, float seconds) {
    const auto set = [&graphic](Color value) { graphic.color = value; };
    return To(graphic.GetNode(), [&graphic] { return graphic.color; }, set, color, seconds).EndsWith(graphic);
}

Tween tween::Fade(Graphic& graphic, float alpha, float seconds) {
    const auto set = [&graphic](float value) { graphic.color.a = value; };
    return To(graphic.GetNode(), [&graphic] { return graphic.color.a; }, set, alpha, seconds).EndsWith(graphic);
}

} // namespace vistrel
