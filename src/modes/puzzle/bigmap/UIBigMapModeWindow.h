#pragma once

#include "modes/level/Mosaic.h"
#include "modes/puzzle/bigmap/BigMapProgress.h"
#include "modes/scenes/goals/GoalSceneWindow.h"
#include "shell/guides/GuideRoles.h"

#include <map>

namespace vistrel {

class BigMapClip;
class BigMapCloudAnim;
class BigMapGoalBar;
class BigMapShowItem;
class FindObjScrollRect;
class FindScanItem;
class Image;
class Label;
class OperateHandle;
class Skeleton;
class TargetTip;

// A classic big map: one huge scene of four areas, which come out from under their clouds as goals are found. Each
// goal lies in several places. Areas 0 and 1 are the lower half, 2 and 3 the upper, each pair from the left.
class UIBigMapModeWindow : public scenes::GoalSceneWindow, public IBigMapGuideHost {
public:
    // Also the flag that says that it has had its turn.
    static constexpr int firstMapGuide = 21;

    UIBigMapModeWindow();

    // The first map.
    static WindowContext SampleContext();

    std::string AdjustLevelContext() const override { return {}; }

    // The goals of the open areas that are still to be found.
    std::vector<BigMapClip*> OpenClips() const;
    ItemBase* FindTargetItem(int id) override;
    // No star is flying and no area is being opened, so the magnifier and the scanner can be used.
    bool IsAtRest() const { return flyingStars == 0 && !unlocking.IsRunning(); }

    // For the guide
    void CloseZoom(bool close) override;
    void CloseScroll(bool close) override;
    void Tutor_Zoom(float seconds) override;
    Node* GetFirstBigMapShowItem() override;
    Node* GetFirstItem() override;
    void MarkTulItem(Node& goal) override;

    // Spares: nothing in the game calls these.
    Node& GetTipBtn() const { return *m_TipWindowBtn; }

private:
    // Opening and leaving
    void InitWindowOnAwake() override;
    void Adapt() override;
    // The thresholds come with the progress.
    void SetPassLevelConfig() override {}
    std::shared_ptr<ABAsset> RequestLevel(Owner owner) override;
    scenes::SceneProgress& Progress() override { return *progress; }
    bool ReadExtras(const Json& description, const scenes::SceneArt& art) override;
    void ClipLoaded(scenes::ZuTrigger& clip) override;
    void SceneBuilt(const scenes::SceneLevel& level) override;
    Tween ZoomIn() override;
    void Entered() override;
    void TopMenuRefreshShow() override {}
    void EndPlay() override;

    // Finds
    void ClickGoalItemHandle(scenes::ZuTrigger& goal) override;
    void CloseTips() override;
    void ShowFind(const BigMapClip& clip);
    void CountFind(BigMapShowItem& entry);
    // True when another area is shown now.
    bool FollowProgress();
    void ReportFind(const BigMapClip& clip, int formerLevel) const;
    // Of the open areas: how many places of that goal are found, and how many there are.
    std::pair<int, int> CountOf(const std::string& goalName, int level) const;
    void RefreshShowItem(BigMapShowItem& entry) const;
    void RefreshAllShowItem();
    void HideOrShowLevelTarget() const;
    void ShowProgress() override;

    // Areas
    float RestingScale(int area) const;
    Vec2 GetLevelMapAnchorPos(int area) const;
    // To that position, as far as the map's edges allow at that scale.
    Tween GlideTo(Vec2 position, float scale, float seconds);
    // All that are open.
    void CheckUnlockArea() const;
    void ShowUnlockAreaAnim();
    Routine ShowUnlockAnim(int area);

    // Boosters
    void RefreshPropsCount() override;
    void SavePackageAcquired() override {} // maps have none
    void TipWindowBtnOnClick();
    void MarkItem(ItemBase& item) override;
    void CloseGlassToolView() override;
    void ScannerBtnOnClick();
    // Up to three goals without a marker, of the last area that has any.
    std::vector<BigMapClip*> GetScanItems() const;
    // Where that area shows, and of it as many of these as possible.
    Vec2 PositionShowing(int area, const std::vector<BigMapClip*>& clips) const;
    Routine Sweep(std::vector<BigMapClip*> chosen);
    Routine ShowFindScanItem(std::vector<BigMapClip*> chosen);
    std::string GetPlStepId(int step) const;

    // Outcome
    void NextButtonOnclick() override { ShowCompleteWindow(true); }
    void ShowCompleteWindow(bool immediate) override;

    FindObjScrollRect* m_Scroll = nullptr;
    Node* recttf_layers = nullptr;
    float overviewScale = 0.5f; // the smallest
    struct {
        Vec2 point; // of the map, at scale 1
        float zoom = 1;
    } lookedAt;
    Vec2 fittedPosition; // where the map is, unless it has been moved since the last change of size
    OperateHandle* m_OperateHandle = nullptr;
    std::vector<BigMapCloudAnim*> m_CloudAnims;
    BigMapGoalBar* m_Bar = nullptr;
    TargetTip* m_Tip = nullptr;
    Node* m_TipWindowBtn = nullptr;
    Label* m_NextAreaTitle = nullptr;
    Label* m_CurrentText = nullptr;
    Label* m_TotalText = nullptr;
    BoosterCount* m_TipCount = nullptr;
    BoosterCount* m_ScanCount = nullptr;
    Node* m_ScanBtn = nullptr;
    Node* m_ScanMask = nullptr;
    Node* m_ScanImage = nullptr;
    Node* m_Rings = nullptr;
    Node* m_UnlockLevel = nullptr;
    Node* m_UnlockAreaBg = nullptr;
    Image* m_AreaImg = nullptr;
    Skeleton* m_SuoAnim = nullptr;

    std::optional<BigMapProgress> progress;
    MosaicPtr scenery; // until the scene has been built
    std::vector<BigMapClip*> _clips;
    std::map<int, Ref<FindScanItem>> findScanItemDic; // by clip id
    int _level = 0;                                   // as it is shown: it follows the progress when a star has landed
    int flyingStars = 0;
    RoutineHandle unlocking;
    Tween glide;
};

} // namespace vistrel
