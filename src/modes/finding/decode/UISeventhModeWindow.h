#pragma once

#include "engine/input/Pointer.h"
#include "modes/finding/decode/DecodeProgress.h"
#include "modes/scenes/goals/GoalBar.h"
#include "modes/scenes/goals/GoalSceneWindow.h"

namespace vistrel {

namespace scenes {
class DecodeLevelBase;
class Eyelids;
class HintPanel;
} // namespace scenes

class GalleryReward;
struct TipClause;

// A decode level, ordinary or of a festival: a scripted scene in which goals are found, with their bar and their hints.
class UISeventhModeWindow : public scenes::GoalSceneWindow, public ClickHandler {
public:
    using Entry = scenes::ShowingItem_Decode;

    UISeventhModeWindow();
    ~UISeventhModeWindow();

    // The first level.
    static WindowContext SampleContext();

    std::string AdjustLevelContext() const override;

    int FoundCount() const { return progress ? progress->FoundCount() : 0; }
    // For developers: finds everything.
    void FullMarks();

    // For the guides. What does not exist is null.
    scenes::ZuTrigger* GetZutriggerByID(int id) const { return GetTriggerScriptByID(id); }
    Node* GetTutorTarget(int id) const;
    bool GoalItemHasFound(int id) const { return progress && progress->IsFound(id); }
    bool HasTipShowing() const;
    // The popup of an exhibit lies over the scene.
    bool HasExhibitShowing() const;
    Entry* GetFirstShowingItem() const { return GetShowingItemByIndex(0); }
    Entry* GetShowingItemByIndex(int index) const;
    int GetShowingItemNum() const { return static_cast<int>(bar->Entries().size()); }
    // Keeps the hint panel open and the bar still.
    void SetForbidOperation(bool value);
    Node& Tutorial_GetGetTipBtn() const { return *getTipBtn; }
    void CloseTips() override;

    void Update() override;
    using GoalSceneWindow::OnClick;
    // On whatever takes no clicks itself.
    void OnClick(const PointerEvent& event) override;

    // Spares: nothing in the game calls these.
    scenes::GoalBar& Bar() const { return *bar; }
    bool Tutor_ClickTargetItem(int id) const { return !progress || progress->IsFound(id); }
    Node& Tutorial_GetItemShowingRT() const { return bar->Row(); }
    void Tutor_Zoom(float seconds);
    float GetLayersScale() const { return layersOriginScale; }
    // Whether it has, or has had, three stars.
    bool GetInteractable() const;

private:
    // Also the flag that says that it has had its turn.
    static constexpr int hintGuide = 13;

    // Opening and leaving
    void InitWindowOnAwake() override;
    void Initialize() override;
    std::shared_ptr<ABAsset> RequestLevel(Owner owner) override;
    bool IsGuideDue() const;
    scenes::SceneProgress& Progress() override { return *progress; }
    void FitScene(const scenes::SceneLevel& level) override;
    void Adapt() override;
    void ScaleScene(float scale) override;
    void SceneBuilt(const scenes::SceneLevel& level) override;
    void Entered() override;
    void StartGuide();
    void EndPlay() override;
    std::string AssetHead() const;

    // For the scene
    void ClipLoaded(scenes::ZuTrigger& clip) override;
    void ClickGoalItemHandle(scenes::ZuTrigger& goal) override;
    void ShowingItemForbid(int goalId) override;
    void ShowingItemFree() override;
    bool GoalItemTipsUnlock(int goalId) const override;
    void Blink(Vec3 seconds) override;
    void InvokeAction(const scenes::result::InvokeAction& call) override;

    // Finds
    void ShowFind(const scenes::ZuTrigger& goal, Entry& entry);
    void Land(Entry& entry, bool checksCompletion);
    void CheckComplete();
    void ShowProgress() override;

    // Hints
    void ShowingItemOnClick(Entry& entry);
    void GetTipButtonOnclick();
    ItemBase* FindTargetItem(int id) override { return bar->GetShowingItemForID(id); }
    void MarkItem(ItemBase&) override;
    void UnlockTip();
    void GetTargetItem(int id);
    void ResetButtonOnclick();
    void FeedBackBtnOnClick();
    void RefreshPropsCount() override;

    // Outcome
    void ShowCompleteWindow(bool immediate) override;
    void NextButtonOnclick() override;
    void RealEnterNextLevel() override;

    scenes::GoalBar* bar = nullptr;
    scenes::HintPanel* tips = nullptr;
    scenes::Eyelids* blinkImg = nullptr;
    GalleryReward* m_AcquireGalleryItem = nullptr;
    BoosterCount* m_remain = nullptr;
    Node* getTipBtn = nullptr;
    Node* overScene = nullptr; // and below the bars
    Node* boundaryMask = nullptr;
    Vec2 extent; // of the level's pictures

    std::optional<DecodeProgress> progress;
    std::unique_ptr<scenes::DecodeLevelBase> LevelBase;
    std::shared_ptr<const TipClause> tipClause;
    std::vector<std::string> tipsSort; // the order of the bar
    Ref<Entry> currentEntry;           // whose hint is open
    bool isCompleted = false;          // the last find of this play has been shown
};

} // namespace vistrel
