#pragma once

#include "modes/puzzle/fixgame/FixGameProgress.h"
#include "modes/scenes/goals/GoalSceneWindow.h"

namespace vistrel {

class FixGameQuestion;
class Label;
struct TipClause;

// A fix-game level: a scripted scene whose goals come in pairs, each of them a repair. Markers count the repairs, and a
// magnifier buys a written hint.
class UIFixGameWindow : public scenes::GoalSceneWindow {
public:
    // Also the flag that says that it has had its turn.
    static constexpr int firstLevelGuide = 18;

    UIFixGameWindow();

    // The first level.
    static WindowContext SampleContext();

    std::string AdjustLevelContext() const override;

    int FoundCount() const { return progress ? progress->FoundCount() : 0; }

    // For the guides. What does not exist is null.
    bool GoalItemHasFound(int id) const;

    void Update() override;

    // Spares: nothing in the game calls these.
    Node& Tutorial_GetGetTipBtn() const { return *m_GlassBtn; }

private:
    // Opening and leaving
    void InitWindowOnAwake() override;
    void Initialize() override;
    // One rule holds for all levels, and comes with their goals.
    void SetPassLevelConfig() override {}
    std::shared_ptr<ABAsset> RequestLevel(Owner owner) override;
    scenes::SceneProgress& Progress() override { return *progress; }
    void SceneBuilt(const scenes::SceneLevel& level) override;
    void RestoreGoals();
    void Entered() override;
    void GameCallBack();
    void TopMenuRefreshShow() override {}
    void EndPlay() override;

    // For the scene
    void ClipLoaded(scenes::ZuTrigger& clip) override;
    bool CanClickGoalItem(scenes::ZuTrigger& goal) override;
    void ClickGoalItemHandle(scenes::ZuTrigger& goal) override;
    void FixgameGoalItemFound(scenes::ZuTrigger& goal) override { ClickGoalItemHandle(goal); }
    void ShowingItemForbid(int goalId) override;
    void ShowingItemFree() override { progress->FreeAll(); }
    bool GoalItemTipsUnlock(int goalId) const override;

    // Repairs
    void HidePair(const FixGameProgress::Pair& pair);
    void ShowRepair(const FixGameProgress::Pair& pair);
    FixGameQuestion* FreeQuestion() const;
    void CheckComplete();

    // Hints
    void GlassBtnOnClick();
    void ShowTips(const std::string& tag);
    void HideTips(bool animate);
    void FeedBackBtnOnClick();

    // Outcome
    void NextButtonOnclick() override;
    void ShowCompleteWindow(bool immediate) override;

    Label* m_TipsText = nullptr;
    Node* m_GlassBtn = nullptr;
    Node* m_FeedBackBtn = nullptr;
    Node* m_TargetList = nullptr;
    Node* m_Marks = nullptr; // over the scene: the rings of repairs and of mistakes

    std::optional<FixGameProgress> progress;
    std::shared_ptr<const TipClause> tipClause;
    std::vector<FixGameQuestion*> fixGameQuestionList;
    std::string currentTag; // of the hint that is shown; empty when none is
    Tween tipsTween;
    float ShouShakeTimer = 0;
};

} // namespace vistrel
