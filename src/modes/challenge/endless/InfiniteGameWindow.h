#pragma once

#include "core/config/EndlessRecords.h"
#include "engine/draw/Sprite.h"
#include "modes/challenge/ChallengeGameWindow.h"
#include "modes/challenge/endless/StartTipsWindow.h"
#include "shell/guides/GuideRoles.h"

#include <array>

namespace vistrel {
class ScrollView;
}

namespace vistrel::challenge {

class SpawnItem;

// The endless mode: a wide board of small pictures and a stream of tasks, level after level until the clock runs out.
class InfiniteGameWindow : public ClockGameWindow, public IEndlessGuideHost {
public:
    InfiniteGameWindow();

    vistrel::GameType GameType() const override { return vistrel::GameType::Infinite; }
    std::string ModeName() const override { return "Infinite"; }
    std::string AdjustLevelContext() const override { return "infinite-0"; }

    // From 0.
    int LevelIndex() const { return currentLevelIndex; }
    const std::vector<SpawnItem*>& Items() const { return spawnItems; }
    // Whether a tap on it would count for a task.
    bool IsWanted(const SpawnItem& item) const;

    void ShowWindow(const WindowContext& context) override;
    void LeaveOn() override;
    void OnClick(const PointerEvent& event) override;
    ItemBase* FindOneItem() override;
    void RefreshText() override;

    Node& Tutor_GetTargetTypePos() override;
    Node& Tutor_GetRemainSizeTextPos() override;
    Node& Tutor_GetTimerPos() override;
    void MarkItem(int index) override;
    bool HasMarkedItem() const override { return static_cast<bool>(boosters.targetGlassItem); }

    // Spares: nothing in the game calls these.
    int Score() const { return currentScore; }

private:
    // One of the two places for a task in the bottom bar.
    struct Slot {
        GameTask task;
        int itemScore = 0;
        Label* text = nullptr;
    };

    void InitWindowOnAwake() override;
    void Initialize() override;
    std::string TimeText(int seconds) const override;
    void OnTimeOut() override { ShowGameOverWindow(false); }
    void MarkItem(ItemBase& item) override;
    void CloseGlassToolView() override;
    void KeepMiddle();
    void Adapt() override;

    // The board
    Routine StartLoadImage(std::shared_ptr<ABAsset> ab);
    bool BuildFirstBoard();
    void PackBoard(bool isFirst);
    void OnLoaded();
    void StartGuide();
    void MoveSpawnItemToCenter(const Node& item, Action onComplete);

    // Tasks
    void CheckClickHandle(SpawnItem& item, Vec2 screenPixel);
    bool CountForTasks(const SpawnItem& item);
    void GenerateNewSpawnItem(SpawnItem& item);
    GameTask GenerateTask();
    // True when that has brought a new group of tasks.
    bool RefreshTaskShowing();
    void ShowTasks();
    int OpenTaskCount() const;
    void RefreshSingleItemScore();
    void AddScore(int addition);
    void SetScoreText(int score);
    void ShowStartTip(StartTipsWindow::Timing timing);

    // Levels
    void SetSpriteRefreshConfig();
    void RefreshLevelData();
    void ShowLevelIntervalWindow();
    void StartNextLevel(int bonusTime);
    void RefreshLevel();
    void ShowGameOverWindow(bool initiative);

    ScrollView* m_Scroll = nullptr;
    float keptX = 0;      // where a change of the window's size has left the board
    float keptMiddle = 0; // what of the board was in the middle before, unless somebody has moved it since
    StartTipsWindow* m_StartTips = nullptr;
    Label* m_LevelText = nullptr;
    Label* m_ScoreText = nullptr;
    Label* m_RemainText = nullptr;

    std::vector<SpritePtr> pictures; // those of the bundle that the table of things knows
    std::vector<SpawnItem*> spawnItems;
    std::array<Slot, 2> slots;
    std::vector<int> refreshKeyCache; // tags that have had their turn
    SpriteRefreshConfig_infinite refreshConfig;
    int currentLevelIndex = 0;
    int currentListCount = 0; // levels played on this board
    int currentScore = 0;
    int bestBefore = 0; // of all time, without this run
    float currentRankIndex = 0;
    int taskRemainSize = 0;
    int maxGroupCount = 0;
    int currentGrounpIndex = 0;
    int groupIndex = 1;
    Tween scoreCounting;
};

} // namespace vistrel::challenge
