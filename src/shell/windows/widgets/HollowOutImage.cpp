/*
 * Draws a rectangle with a hole in it, or only the hole, as a mesh built anew in each Draw. The
 * timed SetTarget calls go through Change, which tweens the hole's measures and keeps the final
 * ones in `last`. LateUpdate moves the hole with a followed node and rescales `last` when the mask
 * itself changes size. Outline turns the present measures into points, and BuildMesh joins these
 * into triangles. IsHit looks at the target node and not at the hole.
 */
#include "shell/windows/widgets/HollowOutImage.h"

namespace vistrel {
namespace {

// Clockwise from the top right, which is the outer corner 1.
constexpr Vec2 cornerSigns[] = {{1, 1}, {1, -1}, {-1, -1}, {-1, 1}};

// What a graphic's tap padding leaves of its rectangle, about its pivot.
Rect OpeningOf(const Node& node) {
    const Graphic* graphic = node.Get<Graphic>();
    const Insets padding = graphic ? graphic->tapPadding : Insets{};
    const Vec2 size = node.Size() - Vec2{padding.left + padding.right, padding.bottom + padding.top};
    // The padding shrinks the rectangle without moving its pivot point: a width of 100 with 20 of
    // left padding and a pivot of 0.5 runs from -40 to 40.
    const Vec2 corner = -(node.Pivot() * size);
    return {corner, corner + size};
}

} // namespace

void HollowOutImage::SetTarget(Vec2 newOrigin, float startRadius, float endRadius, float duration, Node* target,
                               Action completion) {
    SetTarget(target, std::move(completion), newOrigin, startRadius, endRadius, {}, {}, duration);
}

void HollowOutImage::SetTarget(Node* target, Action completion, Vec2 newOrigin, float startRadius, float endRadius,
                               Vec2 startCornerSize, Vec2 endCornerSize, float duration) {
    HollowCircle = true;
    Change(newOrigin, {startRadius, startCornerSize, size}, {endRadius, endCornerSize, size}, duration, target,
           std::move(completion));
}

void HollowOutImage::Change(Vec2 newOrigin, const Hole& from, const Hole& to, float duration, Node* target,
                            Action completion) {
    change.Kill();
    // This is set before the change has run, so that LateUpdate can jump to the end of it.
    last = to;
    origin = newOrigin;
    targetRect = target;
    if (duration <= 0) {
        SetHole(to);
        Invoke(completion);
        return;
    }
    // The tween has yet to make its first step, and until then the old hole would show.
    SetHole(from);
    change = tween::Value(this, 0, 1, duration, [this, from, to](float t) {
        SetHole(
            {Lerp(from.radius, to.radius, t), Lerp(from.cornerSize, to.cornerSize, t), Lerp(from.size, to.size, t)});
    });
    // The timer is separate from the tween, so that killing `change` does not cancel the
    // completion.
    if (completion)
        tween::Delay(this, duration, std::move(completion));
}

void HollowOutImage::SetHole(const Hole& hole) {
    radius = hole.radius;
    cornerSize = hole.cornerSize;
    size = hole.size;
}

void HollowOutImage::Follow(Node* node) {
    followed = node;
    // These sizes are the baseline that LateUpdate compares with.
    fittedSize = GetNode().Size();
    followedSize = node ? PlaceOf(*node).Size() : Vec2{};
}

void HollowOutImage::LateUpdate() {
    if (!followed)
        return;
    const Rect place = PlaceOf(*followed);
    origin = place.Center();
    const Vec2 before = std::exchange(followedSize, place.Size());
    const Vec2 ownSize = GetNode().Size();
    // Only a new size of the mask rescales the hole; a followed node that grows by itself just
    // updates followedSize. The exchange stands first so that fittedSize is stored in any case,
    // and an empty earlier size would make the growth divide by zero.
    if (std::exchange(fittedSize, ownSize) == ownSize || before.x <= 0 || before.y <= 0)
        return;
    change.Kill();
    const Vec2 growth = place.Size() * Vec2{1 / before.x, 1 / before.y};
    // A circle grows with the diagonal, so that it stays round: from 100 by 50 to 200 by 100, a
    // radius of 60 becomes 120. With a corner size, the radius stays and the straight parts grow.
    if (last.cornerSize == Vec2{})
        last.radius *= place.Size().Length() / before.Length();
    last.cornerSize = last.cornerSize * growth;
    last.size = last.size * growth;
    SetHole(last);
}

std::vector<Vec2> HollowOutImage::Outline(float outwards) const {
    std::vector<Vec2> points;
    if (!HollowCircle) {
        const Vec2 scale = GetNode().Scale();
        const Vec2 half{std::max(size.x / scale.x + outwards, 0.f), std::max(size.y / scale.y + outwards, 0.f)};
        for (const Vec2 signs : cornerSigns)
            points.push_back(origin + half * signs);
    } else {
        // What the radius can't give is taken from the straight parts. A radius of 10, a corner
        // size of 30 and -15 outwards give a reach of 0 and a half of 25.
        const float reach = std::max(radius + outwards, 0.f);
        const float rest = radius + outwards - reach;
        const Vec2 half{std::max(cornerSize.x + rest, 0.f), std::max(cornerSize.y + rest, 0.f)};
        // Both ends of each quarter count too, so a precision of 25 gives 27 points a corner and
        // 108 in all.
        const int steps = precision + 1;
        points.reserve(4 * (steps + 1));
        for (int corner = 0; corner < 4; ++corner)
            for (int step = 0; step <= steps; ++step) {
                const float angle = (corner + static_cast<float>(step) / steps) * (Pi / 2);
                points.push_back(origin + half * cornerSigns[corner] + Vec2{std::sin(angle), std::cos(angle)} * reach);
            }
    }
    // The last point is the left end of the top edge. BuildMesh relies on it being first.
    std::ranges::rotate(points, points.end() - 1);
    return points;
}

Mesh HollowOutImage::BuildMesh() {
    cornerSize = {std::max(cornerSize.x, 0.f), std::max(cornerSize.y, 0.f)};
    const Rect rect = GetNode().LocalRect();
    const std::vector<Vec2> outline = Outline();
    const int lastPoint = static_cast<int>(outline.size()) - 1;

    Mesh mesh;
    // Point 0 is the centre of a fan here. Otherwise points 0 to 3 are the outer corners,
    // clockwise from the top left.
    if (Reverse && HollowCircle)
        mesh.AddPoints({{origin}}, color);
    else
        mesh.AddPoints({{{rect.min.x, rect.max.y}, rect.max, {rect.max.x, rect.min.y}, rect.min}}, color);
    const int first = mesh.AddPoints(outline, color);
    const auto add = [&mesh](int a, int b, int c) { mesh.indices.insert(mesh.indices.end(), {a, b, c}); };

    if (!HollowCircle && Reverse) {
        add(4, 5, 7);
        add(5, 6, 7);
    } else if (!HollowCircle) {
        for (int side = 0; side < 4; ++side) {
            // Two triangles fill the strip between a side of the hole and the outer edge: for side
            // 0 they are 4, 0, 1 and 4, 1, 5.
            add(4 + side, side, (side + 1) % 4);
            add(4 + side, (side + 1) % 4, 4 + (side + 1) % 4);
        }
    } else if (Reverse) {
        for (int i = 1; i <= lastPoint; ++i)
            add(0, i, i + 1);
        add(0, 1 + lastPoint, 1);
    } else {
        // Each side of the outline belongs to the nearest outer corner. Where that changes, a triangle joins the two.
        const int perCorner = precision + 2;
        for (int i = 1; i <= lastPoint; ++i) {
            // With 27 points a corner, sides 1 to 28 go to corner 1 and side 29 begins corner 2.
            // Side 28 ends on the first point of the next arc, so the joining triangle is added
            // there.
            const int corner = (1 + (i - 2) / perCorner) % 4;
            add(first + i, first + i - 1, corner);
            if (i > 1 && (i - 1) % perCorner == 0)
                add(first + i, corner, (corner + 1) % 4);
        }
        // The side back to the first point belongs to the top left corner, and the last triangle
        // closes the top.
        add(first, first + lastPoint, 0);
        add(first, 0, 1);
    }

    LayTexture(mesh.vertices);
    return mesh;
}

void HollowOutImage::LayTexture(std::span<Vertex> vertices) const {
    if (!sprite)
        return;
    const Rect uv = sprite->Uv();
    // The height is negative because v runs down while y runs up.
    const Vec2 scale = uv.Size() * Vec2{1 / GetNode().Size().x, -1 / GetNode().Size().y};
    for (Vertex& vertex : vertices)
        vertex.uv = uv.Center() + vertex.position * scale;
}

void HollowOutImage::Draw(DrawList& list) {
    const Rect rect = LocalRect();
    if (color.a <= 0 || rect.Size().x <= 0 || rect.Size().y <= 0 || list.Transform().Determinant() == 0)
        return;
    Mesh mesh = BuildMesh();
    if (!Reverse) {
        // This second ring lies inside the hole with no alpha, so the edge fades out. At 2 pixels
        // a unit and no softness it is 0.5 units in.
        const std::vector<Vec2> inside = Outline(-std::max(softness, 1 / list.PixelsPerUnit()));
        const int count = static_cast<int>(inside.size());
        const int inner = mesh.AddPoints(inside, color.WithAlpha(0));
        LayTexture(std::span(mesh.vertices).subspan(inner));
        // The outline must be the last thing BuildMesh adds, since its start is found by counting
        // back from the new ring. Both rings have the same number of points.
        mesh.JoinRings(inner, inner - count, count);
    }
    const Rect clip = list.Clip();
    // The hole may reach past the rectangle, and its triangles with it.
    list.SetClip(clip.Intersection(list.Transform().Bounds(rect)));
    list.AddMesh({sprite ? sprite->texture.get() : nullptr}, mesh.vertices, mesh.indices);
    list.SetClip(clip);
}

bool HollowOutImage::IsHit(Vec2 local) const {
    if (!Graphic::IsHit(local))
        return false;
    // The point goes through world space into the target's own units, so a turned or scaled target
    // is tested by its true shape.
    return !targetRect || !OpeningOf(*targetRect).Contains(targetRect->ToLocal(GetNode().ToWorld(local)));
}

// Spares: nothing in the game calls these.
void HollowOutImage::SetTarget(Vec2 newOrigin, Vec2 startSize, Vec2 endSize, float duration, Node* target,
                               Action completion) {
    HollowCircle = false;
    // The radius and corner size are the same at both ends, so only the rectangle changes.
    Change(newOrigin, {radius, cornerSize, startSize}, {radius, cornerSize, endSize}, duration, target,
           std::move(completion));
}

void HollowOutImage::SetTarget(Vec2 newOrigin, float newRadius, int newPrecision) {
    origin = newOrigin;
    radius = newRadius;
    precision = newPrecision;
}

} // namespace vistrel
