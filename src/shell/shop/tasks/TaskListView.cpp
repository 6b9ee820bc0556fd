#include "shell/shop/tasks/TaskListView.h"

#include "engine/draw/Screen.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "host/text/TextKeySet.h"
#include "shell/player/TaskHelper.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {
namespace {

constexpr float scrollSeconds = 0.2f;
constexpr float tipOpenSeconds = 0.3f;
constexpr float tipStaySeconds = 3;
constexpr float tipCloseSeconds = 0.1f;

// By group type.
constexpr std::pair<int, const char*> titleKeys[] = {
    {1, "Mode3"}, {2, "Itemname_51022"}, {TaskList::dailyGroupType, "TaskType3"}, {5, "PetHome"}};

} // namespace

void TaskListView::Wake() {
    scroll = Child<ScrollView>("Viewport");
    m_ScrollRect = Child("Viewport/Content");
    m_TaskItemTemplate = Child("TaskItem");
    m_TaskGroupTitleTemplate = Child("GroupTitle");
    m_EmptyDisplay = Child("Empty");
    m_RewardItemTipRoot = Child("RewardTip");
    m_RewardItemTipBubble = Child("RewardTip/Bubble");
    m_RewardItemTip = Child<Label>("RewardTip/Bubble/Text");
    scroll->onDragBegin.Add(this, [this] { HideRewardItemTip(false); });
    EventRegister::MMEventStartListening<RewardItemEvent>(this);
}

Node& TaskListView::TakePooled(std::vector<Node*>& cache, const Node& original) const {
    const auto idle = std::ranges::find(cache, false, &Node::IsActiveSelf);
    Node& node = idle != cache.end() ? **idle : *cache.emplace_back(&original.Clone(*m_ScrollRect));
    node.SetActive(true);
    return node;
}

// Answers its height.
float TaskListView::AddTitle(int groupType, float top) {
    Node& title = TakePooled(m_TaskGroupTitleCache, *m_TaskGroupTitleTemplate);
    title.SetY(-top);
    for (const auto& [type, key] : titleKeys)
        if (type == groupType)
            title.Child<Label>("Text")->SetText(GameUtility::GetText(key));
    return title.Size().y;
}

void TaskListView::SpawnAndSortTaskItems(const std::vector<TaskList>& lists, bool withTitles) {
    for (const auto& child : m_ScrollRect->Children())
        child->SetActive(false);

    float height = 0;
    for (const TaskList& list : lists) {
        if (TaskHelper::CheckTaskListAcquired(list.TaskConfigs))
            continue;
        if (withTitles)
            height += AddTitle(list.TaskGroupType, height);
        for (const TaskConfig& task : list.TaskConfigs) {
            const bool isDaily = list.TaskGroupType == TaskList::dailyGroupType;
            if ((isDaily && !TaskHelper::CanShowDaliyTask(task.taskId)) || TaskHelper::IsTaskAcquired(task.taskId))
                continue;
            TaskItem& row = *TakePooled(m_TaskItemCache, *m_TaskItemTemplate).Get<TaskItem>();
            row.Init(task, list.TaskGroupType, {0, -height});
            height += row.GetTaskItemHeight() + TaskItem::ItemBetweenPadding;
        }
    }
    m_EmptyDisplay->SetActive(height == 0);
    m_EmptyDisplay->Child<TextKeySet>("Text")->SetKey(emptyKey);
    m_ScrollRect->SetHeight(height);
}

void TaskListView::MoveToFinishedTaskSite(float delay) {
    const auto row = std::ranges::find_if(
        m_TaskItemCache, [](const Node* node) { return node->IsActiveSelf() && node->Get<TaskItem>()->Finished(); });
    if (row == m_TaskItemCache.end())
        return;
    const float range = std::max(m_ScrollRect->Size().y - scroll->Viewport().Size().y, 0.f);
    scrolling =
        tween::MoveY(*m_ScrollRect, std::clamp(-(*row)->Position().y, 0.f, range), scrollSeconds).SetDelay(delay);
}

void TaskListView::ResetScrollRect() {
    scrolling.Kill();
    scroll->StopMovement();
    m_ScrollRect->SetY(0);
}

void TaskListView::OnMMEvent(const RewardItemEvent& event) {
    if (!event.RewardItem->GetNode().IsWithin(GetNode()))
        return;
    const bool isPiece = event.RewardItem->Config().propType == PropConfig::levelPieceType;
    m_RewardItemTip->SetText(isPiece || !namesOnlyPieces ? event.RewardItem->Explanation() : "");
    if (m_RewardItemTip->Text().empty())
        return HideRewardItemTip(false);

    m_RewardItemTipRoot->SetActive(true);
    m_RewardItemTipRoot->SetScale(1);
    m_RewardItemTipRoot->SetWorldPosition(event.RewardItem->GetTopPosition());
    // The bubble stays over the list, wherever its pointer is.
    Layouts::RebuildNow(*m_RewardItemTipRoot);
    const float room = std::max(0.f, (GetNode().Size().x - m_RewardItemTipBubble->Size().x) / 2);
    const float pointerX = m_RewardItemTipRoot->LocalPosition().x;
    m_RewardItemTipBubble->SetLocalPosition(
        {std::clamp(pointerX, -room, room) - pointerX, m_RewardItemTipBubble->LocalPosition().y});

    m_RewardItemTipRoot->SetScale(0);
    tipMotion.Kill();
    tipMotion = tween::Sequence(this)
                    .Append(tween::Scale(*m_RewardItemTipRoot, 1, tipOpenSeconds).SetEase(Ease::OutCubic))
                    .Wait(tipStaySeconds)
                    .OnComplete([this] { HideRewardItemTip(false); });
}

void TaskListView::HideRewardItemTip(bool immediate) {
    tipMotion.Kill();
    if (immediate)
        return m_RewardItemTipRoot->SetActive(false);
    tipMotion = tween::Scale(*m_RewardItemTipRoot, 0, tipCloseSeconds).EndsWith(this).OnComplete([this] {
        HideRewardItemTip(true);
    });
}

} // namespace vistrel
