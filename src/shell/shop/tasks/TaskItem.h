#pragma once

#include "core/base/MMEventManager.h"
#include "core/base/PropConfig.h"
#include "engine/scene/Node.h"
#include "shell/player/TaskConfig.h"
#include "shell/shop/RewardContexts.h"

namespace vistrel {

class Image;
class Label;

// A reward slot of a task's row. A tap on it raises a RewardItemEvent.
class RewardItem : public Component {
public:
    void Show(const PropConfig& prop, std::string_view quantity);
    void Hide() const { SetNodeActive(false); }

    const PropConfig& Config() const { return *_propConfig; }
    // What the prop is, for the tip.
    std::string Explanation() const;
    // In world units.
    Vec2 GetTopPosition() const;

    void Wake() override;

private:
    Image* m_RewardIcon = nullptr;
    Label* m_RewardQuantity = nullptr;
    const PropConfig* _propConfig = nullptr;
};

struct RewardItemEvent {
    Ref<vistrel::RewardItem> RewardItem;
};

// A window with counters to which claimed fragments fly.
class IFragmentCounters {
public:
    // The fragments have been granted. `from` is in world units.
    virtual void AcquireFragment(int propID, int quantity, Vec2 from) = 0;

protected:
    ~IFragmentCounters() = default;
};

// A task's row, as in "Tasks/TaskItem": description, rewards, progress, and a button that leads to the task or claims
// it.
class TaskItem : public Component {
public:
    static constexpr float ItemBetweenPadding = 10;

    // `taskType` is the type of the task's group.
    void Init(const TaskConfig& config, int taskType, Vec2 anchoredPosition);
    float GetTaskItemHeight() const { return GetNode().Size().y; }
    bool Finished() const { return m_Finished; }

    // With too few arguments it logs an error and gives the text unfilled.
    static std::string FormatDescribe(int taskTargetType, const std::string& logicValue);
    // By a task's `skipPanel`. Closes the task windows first.
    static void GotoTargetPanel(int type);

    void Wake() override;

    // Spares: nothing in the game calls these.
    static void AcquireTaskFragment(std::vector<TaskFragment> fragments, Action onClose);
    static void AcquireLevelPiece(std::deque<PropConfig> pieces, Action onClose);

private:
    void Refresh();
    void OnButtonClick();
    void Claim() const;

    Image* m_Background = nullptr;
    Label* m_QuestDescripts = nullptr;
    Image* m_ButtonBackground = nullptr;
    Node* m_ButtonRedDot = nullptr;
    Label* m_ButtonDescripts = nullptr;
    Image* m_ProcessFill = nullptr;
    Label* m_ProcessText = nullptr;
    std::vector<RewardItem*> m_RewardItems;

    TaskConfig m_TaskConfig;
    int m_TaskType = 0;
    bool m_Finished = false;
};

} // namespace vistrel
