#pragma once

#include "core/base/ZuSingleton.h"
#include "shell/player/TaskHelper.h"

#include <deque>

namespace vistrel {

class TaskTipRoom;
class UIWindowBase;

// Shows the tips of finished tasks, one at a time. They come after all that the UnaskedQueue holds, and make way for
// whatever opens. Of each task only the newest tip waits.
class TaskTipManager : public ZuSingleton<TaskTipManager>, public MMEventListener<TaskTipEvent> {
public:
    // Level windows switch it off while they are played.
    bool CanShowTip = true;
    // Whether the player has tasks of that family at all.
    bool CanPushMainTask = true;
    static bool CanPushPetTask();

    // Those of the pages that are up, the front one last.
    std::vector<Ref<TaskTipRoom>> rooms;
    // None when no page is up.
    TaskTipRoom* FrontRoom() const;
    // A tip is up, and does not leave, or the next one waits.
    bool HasTip() const;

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
