#pragma once

#include "engine/ui/Graphic.h"

namespace vistrel {

// Scraps of paper that shoot up from its node and flutter down.
class Confetti : public Graphic {
public:
    std::vector<Color> colors;

    void Burst();

    void Update() override;
    void Draw(DrawList& list) override;

    template <class F> friend void Describe(F& f, Confetti& r) { f("colors", r.colors); }

private:
    struct Scrap {
        Vec2 position;
        Vec2 velocity;
        float phase;
        float spin;
    };

    std::vector<Scrap> scraps;
    float age = 0;
};

} // namespace vistrel
