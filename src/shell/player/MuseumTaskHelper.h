#pragma once

#include "core/base/BigNum.h"
#include "core/config/MuseumRecords.h"
#include "engine/base/Ref.h"

namespace vistrel {

// Where the player stands in the museum's chain of tasks.
struct MuseumTaskContext {
    int missionIndex = 0;
    bool canComplete = false;
    int currentValue = 0;
    int taskValue = 1;
    bool finished = false; // the chain is over, and this was its last task
    MuseumTaskConfig config;
};

// What the tasks ask of the museum's page.
class IMuseumTaskPage {
public:
    // Refreshes the marks of its task button, and may say that a task is done.
    virtual void CheckTask(bool showTip) = 0;
    virtual void MoveToTargetSite(int floorID) = 0;
    virtual void ClickTargetTableBtn(int standKey) = 0;

protected:
    ~IMuseumTaskPage() = default;
};

// The museum's tasks come one at a time. Those about floors and stands are read from the saved floors, so they count
// what was done before their turn; the others are reported to CompleteNewTask.
struct MuseumTaskHelper {
    static MuseumTaskContext GetCurrentTaskState();
    // Something of that `taskType` has been done. True when it is what the current task asks for.
    static bool CompleteNewTask(std::string_view type);
    // Moves on if the task is done; the caller grants the reward. Answers the decode level that this opened, or -1.
    static int CompleteCurrentTask();
    // Makes that one the current task, as if the chain had just been played up to it.
    static void ChangeCurrentTask(int index);
    static std::string GetMisstionText(const MuseumTaskConfig& config);

    // The museum says here what all its floors earn offline in some seconds. Until it has, that is nothing.
    static void SetIncome(std::function<BigNum(int seconds)> income);
    static BigNum IncomeOf(int seconds);

    static void SetPage(Owner owner, IMuseumTaskPage& page);
    // Without a page these two do nothing.
    static void CheckMuseumTask(bool showTip = true);
    static void MoveToTaskTarget(const MuseumTaskConfig& config);
};

} // namespace vistrel
