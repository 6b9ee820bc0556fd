#pragma once

#include "engine/motion/Routine.h"
#include "engine/scene/Component.h"

namespace vistrel::challenge {

// So many things with that tag are to be found.
struct GameTask {
    bool Exists() const { return key != 0; }
    bool Finished() const { return count < 1; }
    std::string GetTaskName() const;
    // Rich text; empty once it is finished.
    std::string GetTaskCountStr() const;

    int key = 0;
    int count = 0;
};

// The overlay of the endless window that announces one or two tasks.
class StartTipsWindow : public Component {
public:
    struct Timing {
        float startTime = 0; // for growing
        float delaytime = 0; // before that
        bool needCountDown = false;
    };

    // Only a task that exists gets a badge. The action runs when the player may begin.
    void Show(std::string levelStr, GameTask task1, GameTask task2, Timing timing, Action onComplete);
    // At once, or shrinking. The action does not run.
    void Hide(bool immediate = true);
    bool IsUp() const { return cor.IsRunning(); }

    void Wake() override;

private:
    Routine Run(Timing timing, Action onComplete);
    Routine CountDown();
    static void Pop(Node& badge, int number);

    Node* taskBadges[2] = {};
    Node* countdownBadges[2] = {};
    RoutineHandle cor;
};

} // namespace vistrel::challenge
