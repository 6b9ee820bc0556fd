#pragma once

#include "modes/scenes/engine/ZuTrigger.h"

namespace vistrel::scenes {

// Looks out for one kind of event on behalf of one trigger, and remembers how far its gesture has come.
class Watcher {
public:
    virtual ~Watcher() = default;

    // In each frame in which the trigger's current clause has an event of its kind.
    virtual void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) = 0;
};

// Those that a script with these kinds needs, in the order of their steps.
std::vector<std::pair<ActionType, std::unique_ptr<Watcher>>> MakeWatchers(KindSet<ActionType> kinds);

// Whether a gesture goes on from the last frame. One that nobody has watched meanwhile is over.
class Continuity {
public:
    bool IsRunning() const;
    // It holds in this frame. True when it has just begun.
    bool Keep();
    // It is over. True when it had been running.
    bool End();

private:
    std::optional<int64_t> lastFrame;
};

// Each component -1, 0 or 1; zero for the directions that take two fingers.
Vec2 SignsOf(Direction direction);
// Whether the way is longer than the distance along each axis of the direction.
bool HasSlid(Vec2 way, Direction direction, float distance);

} // namespace vistrel::scenes
