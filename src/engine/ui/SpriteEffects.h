#pragma once

#include "engine/ui/SpriteRenderer.h"

namespace vistrel {

// A band of light that keeps crossing the sprite of its node. Add it after that sprite.
class LightSweep : public SpriteRenderer {
public:
    float speed = 0.5f; // crossings a second; negative ones go from right to left

    void Update() override;
    void Draw(DrawList& list) override;

    template <class F> friend void Describe(F& f, LightSweep& r) { f("speed", r.speed); }

private:
    float phase = 0;
};

// A sprite in the world of which only a sector shows, clockwise from the top.
class RadialSprite : public SpriteRenderer {
public:
    float angle = 360;

    void Draw(DrawList& list) override;

    template <class F> friend void Describe(F& f, RadialSprite& r) {
        Describe(f, static_cast<SpriteRenderer&>(r));
        f("angle", r.angle);
    }
};

} // namespace vistrel
