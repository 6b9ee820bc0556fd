#pragma once

#include "engine/base/Log.h"

namespace vistrel::scenes {

// Scripts call each other through their Show and Hide events, so a few lines can nest without end or take for ever.
// This cuts such a chain off, far beyond what a level needs.
class ScriptBudget {
public:
    // While a list of results runs.
    class Call {
    public:
        explicit Call(ScriptBudget& budget) : budget(budget) {
            if (budget.depth++ == 0)
                budget.spent = 0;
        }
        Call(const Call&) = delete;
        ~Call() { --budget.depth; }

    private:
        ScriptBudget& budget;
    };

    // Whether one more result may run.
    bool Spend() {
        if (depth <= maxDepth && spent < maxResults) {
            ++spent;
            return true;
        }
        if (!std::exchange(hasWarned, true))
            Log::Warning("a scene's script runs away, and was cut off");
        return false;
    }

private:
    static constexpr int maxDepth = 100;
    static constexpr int maxResults = 20'000;

    int depth = 0;
    int spent = 0;
    bool hasWarned = false;
};

} // namespace vistrel::scenes
