#pragma once

#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel::challenge {

struct LevelIntervalContextData : BaseWindowContextData {
    Action closeCallback;
    int nextCount = 0; // the tasks of the next level
    int bonusTime = 0;
    int score = 0;
};

struct FifthGameOverContextData : BaseWindowContextData {
    int currentScore = 0;
    int historyScore = 0;         // the best until this run
    float rankIndex = 0;          // better than so many percent of the players
    CallbackContextData callback; // go on after a video; give up; close
};

} // namespace vistrel::challenge
