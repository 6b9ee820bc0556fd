#pragma once

#include "engine/draw/Mesh.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Graphic.h"

#include <vector>

namespace vistrel {

// The mask of tutorials and of the magnifier: it covers its rectangle but for a hole, which grows or shrinks onto
// something. Taps inside the target's rectangle reach what is below; all others are taken, over the hole too, and so
// are all when there is no target.
class HollowOutImage : public Graphic {
public:
    HollowOutImage() { takesTaps = true; }

    SpritePtr sprite; // lies over the whole rectangle; none: the plain colour
    Ref<Node> targetRect;

    bool HollowCircle = true; // or a rectangle
    bool Reverse = false;     // only the hole is drawn
    Vec2 origin;              // the hole's middle, in the node's own units
    // Of a round hole. The straight part of its sides is twice the corner size: a circle has none.
    float radius = 300;
    Vec2 cornerSize;
    int precision = 25; // points inside each quarter of a circle
    // Half that of a rectangular hole.
    Vec2 size;
    float softness = 0; // the width of the hole's edge; it is never less than a pixel

    void SetTarget(Node* target) { targetRect = target; }
    // In these two, a newer call takes the hole over, but the older one's completion still runs at its time. Without
    // a duration, the hole is set and the completion is run at once.
    void SetTarget(Vec2 newOrigin, float startRadius, float endRadius, float duration, Node* target,
                   Action completion = {});
    void SetTarget(Node* target, Action completion, Vec2 newOrigin, float startRadius, float endRadius,
                   Vec2 startCornerSize, Vec2 endCornerSize, float duration);

    // Keeps the hole on that node, and as large beside it when a new window size shows that larger. Null lets go.
    void Follow(Node* node);

    // Of the whole hole.
    Vec2 HalfSize() const { return HollowCircle ? cornerSize + Vec2{radius, radius} : size; }
    // The triangles of what is covered, or of the hole. They may reach beyond the rectangle where the hole does.
    Mesh BuildMesh();

    void Draw(DrawList& list) override;
    bool Flips() const override { return true; }
    bool IsHit(Vec2 local) const override;
    void LateUpdate() override;

    template <class F> friend void Describe(F& f, HollowOutImage& r) {
        Describe(f, static_cast<Graphic&>(r));
        f("sprite", r.sprite);
        f("HollowCircle", r.HollowCircle);
        f("Reverse", r.Reverse);
        f("origin", r.origin);
        f("radius", r.radius);
        f("cornerSize", r.cornerSize);
        f("precision", r.precision);
        f("size", r.size);
        f("softness", r.softness);
    }

    // Spares: nothing in the game calls these.

    // A rectangular hole.
    void SetTarget(Vec2 newOrigin, Vec2 startSize, Vec2 endSize, float duration, Node* target, Action completion = {});
    void SetTarget(Vec2 newSize) { size = newSize; }
    void SetTarget(Vec2 newOrigin, float newRadius, int newPrecision);

private:
    struct Hole {
        float radius = 0;
        Vec2 cornerSize;
        Vec2 size;
    };

    void Change(Vec2 newOrigin, const Hole& from, const Hole& to, float duration, Node* target, Action completion);
    void SetHole(const Hole& hole);
    // Clockwise, beginning at the left end of the top edge. As many points for any distance.
    std::vector<Vec2> Outline(float outwards = 0) const;
    void LayTexture(std::span<Vertex> vertices) const;
    Rect PlaceOf(const Node& node) const { return GetNode().World().Inverse().Bounds(node.WorldBounds()); }

    Tween change;
    Hole last; // of the change
    Ref<Node> followed;
    Vec2 followedSize;
    Vec2 fittedSize;
};

} // namespace vistrel
