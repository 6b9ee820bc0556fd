#pragma once

#include "engine/base/Log.h"
#include "engine/base/Time.h"

namespace vistrel::scenes {

// Scripts call each other through their Show and Hide events, so a few lines can nest without end or take for ever.
// This is what all scripts of a scene together may cost in one frame, far beyond what a level needs.
class ScriptBudget {
public:
    // While a list of results runs.
    class Call {
    public:
        explicit Call(ScriptBudget& budget) : budget(budget) { ++budget.depth; }
        Call(const Call&) = delete;
        ~Call() { --budget.depth; }

    private:
        ScriptBudget& budget;
    };

    // Whether one more step may be taken: a result, a clip that it names, or a test.
    bool Spend() {
        if (std::exchange(frame, Time::Frame()) != Time::Frame())
            spent = 0;
        if (depth <= maxDepth && spent < maxSteps) {
            ++spent;
            return true;
        }
        if (!std::exchange(isOverrun, true))
            Log::Warning("a scene's script runs away, and was cut off");
        return false;
    }

    bool IsOverrun() const { return isOverrun; }

private:
    static constexpr int maxDepth = 100;
    static constexpr int maxSteps = 20'000;

    int64_t frame = 0;
    int depth = 0;
    int spent = 0;
    bool isOverrun = false;
};

} // namespace vistrel::scenes
