#pragma once

#include "engine/input/Pointer.h"
#include "modes/level/BaseGameWindow.h"
#include "modes/level/LevelLoader.h"
#include "modes/level/picture/LevelProgress.h"
#include "modes/level/views/ShowingItem_FindObj.h"
#include "modes/level/views/SpriteClip.h"

namespace vistrel {

class LimitTimeAD;
class PictureView;
class ProcessOverlay;
class Scanner;
class TargetBar;
class TargetTip;
struct GameSuccessCallback;
struct MessageFlowEvent;
struct NormalLevelConfig;

// A level in which things are found in a picture, from its loading screen to its outcome. Its template uses
// "Parts/PictureLevel". A mode gives its traits, asks for its bundle and builds its picture.
// Its body is in PictureGameWindow, picture/PictureFinds, picture/PictureHints and picture/PictureOutcome.
class PictureGameWindow : public BaseGameWindow, public ClickHandler, public MMEventListener<MessageFlowEvent> {
public:
    // On the part of the picture where a tap is a miss.
    static constexpr std::string_view missAreaTag = "SpriteInvalidArea";

    explicit PictureGameWindow(const PictureTraits& traits) : traits(traits) {}

    vistrel::GameType GameType() const override;
    std::string ModeName() const override;

    // In the order of the level's description.
    const std::vector<SpriteClip*>& Targets() const { return spriteClips; }
    int FoundCount() const { return progress ? progress->FoundCount() : 0; }
    PictureView& View() const { return *m_View; }

    SpriteClip* FindOneItem() override;
    SpriteClip* FindTargetItem(int id) override;

    // For the guides
    ShowingItem_FindObj* GetShowingItemForID(int id) const;
    void MoveShowingItemToCenter(const ShowingItem_FindObj& entry, Action onComplete = {});
    // Zooms in on it. Once it is found, the picture glides back.
    void MoveToSpriteClipSite(ItemBase& item, Action onComplete = {});
    void CloseZoom(bool close);
    void CloseScroll(bool close);
    void Tutor_Zoom(float seconds);
    // Whether it has been found.
    bool Tutor_ClickTargetItem(int id) const { return !progress || progress->IsFound(id); }

    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void OnClick(const PointerEvent& event) override;
    using BaseGameWindow::OnMMEvent;
    void OnMMEvent(const MessageFlowEvent& event) override;

protected:
    // Asks for the level's bundle on behalf of that owner. When it has been read, the mode calls Deliver.
    virtual std::shared_ptr<ABAsset> RequestLevel(Owner owner) = 0;
    // `build` makes the picture and calls AddTarget for each of its targets; false when it cannot be played.
    void Deliver(std::function<bool()> build);
    void AddTarget(SpriteClip& target, SpritePtr icon);
    virtual void ClearPicture() = 0;
    // Null after the last one.
    virtual const NormalLevelConfig* NextLevel() const = 0;
    // How the outcome's reports name the level.
    virtual std::string OutcomeLabel() const = 0;

    void InitWindowOnAwake() override;
    void Initialize() override;
    void ReleaseLevel() override;

private:
    // The button answers only while the level is in play.
    void BindButton(std::string_view field, void (PictureGameWindow::*handler)());

    // Opening
    void SetPassLevelConfig();
    void Adapt();
    void LoadLevel();
    bool PrepareTargets();
    void OnLoaded();
    Routine EnterAnimation();
    void StartGuide();
    void StepOffers();
    void EndPlay();

    // Finds
    SpriteClip* TargetAt(const std::vector<Node*>& hits, Vec2 world) const;
    void ClickSuccessHandle(SpriteClip& target);
    void ClickFailHandle(Vec2 screenPixel);
    void Celebrate(SpriteClip& target);
    // `passed`: this find has passed the level.
    void FlyToBar(SpriteClip& target, bool passed);
    void Land(ShowingItem_FindObj& entry, bool passed);

    // Hints
    void BindBoosters();
    void TopMenuRefreshShow();
    void RefreshPropsCount() override;
    void GlassBtnOnClick();
    void ShowTipWindow(ShowingItem_FindObj& entry);
    void TipWindowBtnOnClick();
    void ScannBtnOnClick();
    void TakeoutADBtnOnClick();
    void MarkItem(ItemBase& item) override;
    void ShowSpotlight();
    void CloseGlassToolView() override;

    // Outcome
    void CheckComplete(bool passed);
    void ShowProgress();
    void ShowNextTip(int landed, bool passed);
    void CheckAllFound();
    void NextButtonOnclick();
    Routine ShowOutcomeSoon();
    void ShowCompleteWindow(bool immediate);
    GameSuccessCallback OutcomeActions(int stars);
    const NormalLevelConfig* NextOpenLevel() const;
    void RealEnterNextLevel() override;
    void RealRestartLevel() override;

    const PictureTraits& traits;

    PictureView* m_View = nullptr;
    TargetBar* m_Bar = nullptr;
    TargetTip* m_Tip = nullptr;
    Scanner* m_Scanner = nullptr;
    LimitTimeAD* limitTimeAD = nullptr;
    ProcessOverlay* processOverlay = nullptr;
    Node* m_TopContainer = nullptr;
    Node* m_Rings = nullptr;
    Node* btn_next = nullptr;
    Node* maskObj = nullptr; // takes all taps while something must not be interrupted

    LevelLoader loader;
    // Owns all that belongs to one play and must not reach into the next.
    std::unique_ptr<Object> play;
    std::optional<LevelProgress> progress;
    std::vector<SpriteClip*> spriteClips;
    Ref<ItemBase> zoomedItem;
    int oldStarCount = 0;
    bool showedCompletion = false;

    float bannerHeight = 0;
    bool hastutorial = false;
    bool canShowLimitAD = false;
    float limitADTimer = 0;
    float forcedOfferTimer = 0;
};

} // namespace vistrel
