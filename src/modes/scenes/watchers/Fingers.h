#pragma once

// Events of several fingers. Their distances are in screen pixels.

#include "modes/scenes/watchers/Watcher.h"

namespace vistrel::scenes::watch {

// That many fingers are on the clip.
class MultiFinger : public Watcher {
    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override;
};

// That many fingers slide one way, apart or together, from where all of them have met the clip. One slide may serve
// several events, also of clauses that follow each other. Another number of fingers begins a new one.
class MultiSlide : public Watcher {
    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override;

    Continuity slide;
    int fingers = 0;
    Vec2 beginPos;
    Vec2 beginPos1;
    Vec2 lastPos;
    Vec2 lastPos1;
};

// That many fingers stay on the clip. Slipping off is a failure.
class MultiPress : public Watcher {
    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override;

    Continuity press;
};

// A pinch that began on the clip. It feeds the ratio to the first distance, negative while the fingers are closer.
class DoubleFingerZoom : public Watcher {
    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override;

    Continuity pinch;
    float preDis = 0;
};

// A pinch that begins with the first finger on the clip, or with the second while the first is on none. It feeds each
// change of the distance, and takes effect when the second finger lifts, unless the first has done so before.
class DoubleFingerZoomPro : public Watcher {
    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override;

    bool isOnClip = false;
    std::optional<float> doubleTouchLastDis;
};

} // namespace vistrel::scenes::watch
