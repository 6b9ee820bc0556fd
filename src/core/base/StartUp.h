#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Single.h"

#include <vector>

namespace vistrel {

// What the rooms do when the game starts: after the shared managers have woken, and before the saves are read.
class StartUp : public Single<StartUp> {
public:
    void Add(Action step) { steps.push_back(std::move(step)); }

    void Run() const {
        for (const Action& step : steps)
            step();
    }

private:
    std::vector<Action> steps;
};

} // namespace vistrel
