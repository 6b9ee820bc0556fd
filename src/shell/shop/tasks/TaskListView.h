#pragma once

#include "engine/motion/Tween.h"
#include "shell/shop/tasks/TaskItem.h"

namespace vistrel {

class ScrollView;

// A scrolling list of tasks with the tip that names a reward, as in "Tasks/TaskListView". Its rows are reused.
class TaskListView : public Component, public MMEventListener<RewardItemEvent> {
public:
    bool namesOnlyPieces = false;    // the tip leaves out all other rewards
    std::string emptyKey = "NoTask"; // of the text where no task is left

    // Shows the tasks that are still to be claimed. A list that has none left takes no room.
    void SpawnAndSortTaskItems(const std::vector<TaskList>& lists, bool withTitles);
    // Scrolls to the first task that can be claimed.
    void MoveToFinishedTaskSite(float delay);
    void ResetScrollRect();
    void HideRewardItemTip(bool immediate);

    void Wake() override;
    void OnMMEvent(const RewardItemEvent& event) override;

private:
    Node& TakePooled(std::vector<Node*>& cache, const Node& original) const;
    float AddTitle(int groupType, float top);

    ScrollView* scroll = nullptr;
    Node* m_ScrollRect = nullptr; // the content
    Node* m_TaskItemTemplate = nullptr;
    Node* m_TaskGroupTitleTemplate = nullptr;
    Node* m_EmptyDisplay = nullptr;
    Node* m_RewardItemTipRoot = nullptr;
    Node* m_RewardItemTipBubble = nullptr;
    Label* m_RewardItemTip = nullptr;
    std::vector<Node*> m_TaskItemCache;
    std::vector<Node*> m_TaskGroupTitleCache;
    Tween tipMotion;
    Tween scrolling;
};

} // namespace vistrel
