#pragma once

#include "engine/input/Pointer.h"
#include "modes/level/BaseGameWindow.h"
#include "modes/level/LevelLoader.h"
#include "modes/level/picture/LevelProgress.h"
#include "modes/level/picture/PictureTraits.h"
#include "modes/level/views/SpriteClip.h"
#include "shell/guides/GuideRoles.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

class BoosterCount;
class ItemBase;
class PictureView;
class ProcessOverlay;
struct MessageFlowEvent;

// A level in which things are found in a picture, from its loading screen to its outcome. Its template uses
// "Parts/LevelFrame". A mode gives its traits, asks for its bundle, builds its picture and shows the finds.
class PictureGameWindow : public BaseGameWindow,
                          public ClickHandler,
                          public IZoomLessonHost,
                          public MMEventListener<MessageFlowEvent> {
public:
    // On the part of the picture where a tap is a miss.
    static constexpr std::string_view missAreaTag = "SpriteInvalidArea";

    explicit PictureGameWindow(const PictureTraits& traits) : traits(traits) {}

    vistrel::GameType GameType() const override;
    std::string ModeName() const override;

    // In the order of the level's description.
    const std::vector<SpriteClip*>& Targets() const { return spriteClips; }
    int FoundCount() const { return progress ? progress->FoundCount() : 0; }
    // The first copy, where the picture is shown twice.
    PictureView& View() const { return *views.front(); }
    SpriteClip* FindOneItem() override;
    SpriteClip* FindTargetItem(int id) override;

    // For the guides

    // Brings the item as near to the middle as the edges allow, zooming in if the mode's magnifier does.
    void MoveToSpriteClipSite(ItemBase& item, Action onComplete = {});
    void CloseZoom(bool close) override;
    void CloseScroll(bool close) override;
    void Tutor_Zoom(float seconds) override;
    // Whether that target has been found.
    bool Tutor_ClickTargetItem(int id) const { return !progress || progress->IsFound(id); }

    void ShowWindow(const WindowContext& context) override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    using BaseGameWindow::OnClick;
    void OnClick(const PointerEvent& event) override;
    using BaseGameWindow::OnMMEvent;
    void OnMMEvent(const MessageFlowEvent& event) override;

protected:
    // Asks for the level's bundle on behalf of that owner. When it has been read, the mode calls Deliver.
    virtual std::shared_ptr<ABAsset> RequestLevel(Owner owner) = 0;
    // `build` makes the picture and calls AddTarget for each of its targets; false when it cannot be played.
    void Deliver(std::function<bool()> build);
    void AddTarget(SpriteClip& target);
    virtual void ClearPicture() = 0;
    // Null after the last one.
    virtual const NormalLevelConfig* NextLevel() const = 0;
    // How the outcome's reports name the level.
    virtual std::string OutcomeLabel() const = 0;
    virtual int OutcomeItemCount() { return 1; }

    // Marks a target that was found in an earlier visit.
    virtual void ShowEarlierFind(SpriteClip& target) = 0;
    // Celebrates a find, which is saved already, and calls CheckComplete with `passed` when it has been seen.
    virtual void ShowFind(SpriteClip& target, bool passed) = 0;
    // `passed`: this find has passed the level.
    void CheckComplete(bool passed);
    // The finds that the bars count, which is fewer than FoundCount while stars are flying.
    int ShownCount() const { return shownCount; }
    virtual void ShowProgress();
    virtual void OnPlayStarted() {}
    virtual void CloseTipWindow() {}
    virtual void TopMenuRefreshShow();

    // The button answers only while the level is in play.
    void BindButton(std::string_view field, Action handler);
    void InitWindowOnAwake() override;
    void Initialize() override;
    void ReleaseLevel() override;
    virtual void EndPlay();
    void RefreshPropsCount() override;
    void MarkItem(ItemBase& item) override;

    const PictureTraits& traits;
    std::vector<PictureView*> views;
    Node* maskObj = nullptr; // takes all taps while something must not be interrupted
    Node* btn_glassTool = nullptr;
    // Owns all that belongs to one play and must not reach into the next.
    std::unique_ptr<Object> play;
    std::optional<LevelProgress> progress;

private:
    // Opening
    void SetPassLevelConfig();
    void Adapt();
    void LoadLevel();
    bool PrepareTargets();
    void OnLoaded();
    Routine EnterAnimation();
    void StartGuide();

    // Finds
    SpriteClip* TargetAt(const std::vector<Node*>& hits) const;
    void ClickSuccessHandle(SpriteClip& target);
    void ClickFailHandle(Vec2 screenPixel);

    // Hints
    void TakeoutADBtnOnClick();
    void ShowSpotlight();
    void CloseGlassToolView() override;

    // Outcome
    void ShowNextTip(bool passed);
    void NextButtonOnclick();
    Routine ShowOutcomeSoon();
    void ShowCompleteWindow(bool immediate);
    void RealEnterNextLevel() override;

    ProcessOverlay* processOverlay = nullptr;
    BoosterCount* m_GlassCount = nullptr;
    Node* m_Room = nullptr;
    Node* m_TopContainer = nullptr;
    Node* m_Tray = nullptr;
    Node* m_TakeoutADBtn = nullptr;
    Node* btn_next = nullptr;
    LevelLoader loader;
    std::vector<SpriteClip*> spriteClips;
    int shownCount = 0;
    int oldStarCount = 0;
    bool showedCompletion = false;
    float bannerHeight = 0;
};

} // namespace vistrel
