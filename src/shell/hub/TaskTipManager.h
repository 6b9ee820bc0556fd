#pragma once

#include "core/base/ZuSingleton.h"
#include "shell/player/TaskHelper.h"

#include <deque>

namespace vistrel {

class UIWindowBase;

// Shows the tips of tasks that have advanced, one at a time and never during a level. Of each task only the newest tip
// waits.
class TaskTipManager : public ZuSingleton<TaskTipManager>, public MMEventListener<TaskTipEvent> {
public:
    // Level windows switch it off while they are played.
    bool CanShowTip = true;
    // Whether the player has tasks of that family at all. Those on pets count from the start after their lesson.
    bool CanPushMainTask = true;
    bool CanPushPetTask = false;

    void EnqueueElement(const TaskTipEvent& event);

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void OnMMEvent(const TaskTipEvent& event) override;

private:
    bool OnShowTaskTip() const;
    void ShowTaskTipWindow(const TaskTipEvent& event);

    std::deque<TaskTipEvent> taskTipEventCache;
    Ref<UIWindowBase> tipWindow;
};

} // namespace vistrel
