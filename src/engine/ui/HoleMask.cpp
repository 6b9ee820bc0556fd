#include "engine/ui/HoleMask.h"

#include "engine/draw/Mesh.h"

namespace vistrel {

void HoleMask::Draw(DrawList& list) {
    const Rect rect = LocalRect();
    if (color.a <= 0 || list.PixelsPerUnit() <= 0)
        return;
    if (halfSize.x <= 0 || halfSize.y <= 0) {
        if (!reverse)
            list.AddQuad({}, rect, {}, color);
        return;
    }

    const float edge = std::max(softness, 1 / list.PixelsPerUnit());
    const RoundedOutline outline(Rect::Around(center, halfSize * 2), radius, list.PixelsPerUnit());
    const std::vector<Vec2> inside = outline.Points(-edge / 2);
    const int count = static_cast<int>(inside.size());
    Mesh mesh;
    const int inner = reverse ? mesh.AddFan(inside, color) : mesh.AddPoints(inside, color.WithAlpha(0));
    const int outer = mesh.AddPoints(outline.Points(edge / 2), reverse ? color.WithAlpha(0) : color);
    mesh.JoinRings(inner, outer, count);
    if (!reverse) {
        // A ring far beyond every corner, which the clip trims.
        const float far = 2 * (rect.Size().Length() + (center - rect.Center()).Length());
        mesh.JoinRings(outer, mesh.AddPoints(outline.Points(far), color), count);
    }

    const Rect clip = list.Clip();
    list.SetClip(clip.Intersection(list.Transform().Bounds(rect)));
    list.AddMesh({}, mesh.vertices, mesh.indices);
    list.SetClip(clip);
}

bool HoleMask::IsHit(Vec2 local) const {
    if (!Graphic::IsHit(local))
        return false;
    if (!target)
        return true;
    const Graphic* graphic = target->Get<Graphic>();
    const Rect opening = target->LocalRect().Shrunk(graphic ? graphic->tapPadding : Insets{});
    return !target->World().Bounds(opening).Contains(GetNode().ToWorld(local));
}

} // namespace vistrel
