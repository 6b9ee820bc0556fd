#pragma once

#include "engine/ui/Graphic.h"

namespace vistrel::scenes {

// Two lids that close over its node's rectangle and open again. The node is active only meanwhile.
class Eyelids : public Graphic {
public:
    Eyelids() { color = Color::Black(); }

    // How long they close, stay shut and open.
    void Blink(Vec3 seconds);

    void Draw(DrawList& list) override;

private:
    Routine Play(Vec3 seconds);

    float opening = 0; // 0 is shut; from 2 on nothing is covered
    RoutineHandle blink;
};

} // namespace vistrel::scenes
