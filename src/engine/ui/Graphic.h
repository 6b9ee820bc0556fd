#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

namespace vistrel {

class DrawList;

// A component that draws in its node's rectangle, and may stop taps there however transparent it is.
class Graphic : public Component {
public:
    Graphic() : Component(Role::Graphic) {}

    Color color;
    bool takesTaps = false;
    Insets tapPadding; // negative widens the tap area

    void SetAlpha(float alpha) { color.a = alpha; }

    virtual void Draw(DrawList& list) = 0;
    virtual Rect LocalRect() const { return GetNode().LocalRect(); }
    // Asked only when it takes taps.
    virtual bool IsHit(Vec2 local) const { return LocalRect().Shrunk(tapPadding).Contains(local); }
    // Whether it is drawn mirror-inverted on a mirrored node. Letters and pictures are not; bars and arrows are.
    virtual bool Flips() const { return false; }
    // From the space in which it draws to the world.
    Affine DrawnToWorld() const;
    // The size that it would like in a layout. The height may depend on the present width.
    virtual Vec2 PreferredSize() { return GetNode().Size(); }

    template <class F> friend void Describe(F& f, Graphic& r) {
        f("color", r.color);
        f("takesTaps", r.takesTaps);
        f("tapPadding", r.tapPadding);
    }

protected:
    explicit Graphic(Role role) : Component(role) {}
};

namespace tween {

// Owned by the graphic's node.
Tween Tint(Graphic& graphic, Color color, float seconds);
Tween Fade(Graphic& graphic, float alpha, float seconds);

} // namespace tween

} // namespace vistrel
