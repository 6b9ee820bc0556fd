#pragma once

// Events of the way that one finger takes.

#include "modes/scenes/format/Erasure.h"
#include "modes/scenes/watchers/Watcher.h"

namespace vistrel::scenes::watch {

// 1 to the right or down, -1 to the left or up, 0 when the way is too short.
int StrokeOf(Vec2 way, const scenes::Erasure& erasure);

// Circling around the clip. Never takes effect: it feeds degrees, anticlockwise.
class Rotate : public Watcher {
    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override;

    Continuity circle;
    float lastAngle = 0;
};

// Rubbing over the clip. Each turn of the finger is a stroke, which is tested and then feeds 1 or -1.
class Erasure : public Watcher {
    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override;
};

// Rubbing with the clip, inside a rectangle of its parent.
class ErasureTarget : public Watcher {
    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override;
};

// One stroke through other clips in their order, which light up as it reaches them.
class DrawLine : public Watcher {
    struct Point {
        Ref<ZuTrigger> clip;
        Color ownColor;
    };

    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override;
    void Restart();
    // False when the finger has met a point out of turn.
    bool Follow(Vec2 screenPixel);

    static constexpr int noPoint = -1;

    const ZuEvent* line = nullptr; // whose points these are
    std::vector<Point> points;
    int curLineIndex = 0;      // above 0, a line is being drawn
    int lastLineHit = noPoint; // where the finger still is, unless it has left
};

} // namespace vistrel::scenes::watch
