#pragma once

#include "engine/input/Pointer.h"
#include "modes/level/StarLevelWindow.h"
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

class ItemBase;
class PictureView;

// A level in which things are found in a picture, from its loading screen to its outcome. Its template uses
// "Parts/LevelFrame". A mode gives its traits, asks for its bundle, builds its picture and shows the finds.
class PictureGameWindow : public StarLevelWindow, public ClickHandler, public IZoomLessonHost {
public:
    // On the part of the picture where a tap is a miss.
    static constexpr std::string_view missAreaTag = "SpriteInvalidArea";

    explicit PictureGameWindow(const PictureTraits& traits)
        : StarLevelWindow(traits.mode, traits.starTable, traits.loadTip, traits.timedOffer), traits(traits) {}

    // In the order of the level's description.
    const std::vector<SpriteClip*>& Targets() const { return spriteClips; }
    int FoundCount() const { return progress ? progress->FoundCount() : 0; }
    // The first copy, where the picture is shown twice.
    PictureView& View() const { return *views.front(); }
    // Misses in a row. A find or the fifth miss starts the count again.
    int MissCount() const { return clickErrorCount; }
    // For developers: finds every open target. Its button is never shown.
    void FullMarks();

    SpriteClip* FindOneItem() override;
    SpriteClip* FindTargetItem(int id) override;

    // For the guides

    // Moves the picture as the magnifier does.
    void MoveToSpriteClipSite(ItemBase& item, Action onComplete = {});
    void CloseZoom(bool close) override;
    void CloseScroll(bool close) override;
    void Tutor_Zoom(float seconds) override;
    const Node* Tutor_Picture() const override;
    // Whether that target has been found.
    bool Tutor_ClickTargetItem(int id) const { return !progress || progress->IsFound(id); }

    void Update() override;
    using BaseGameWindow::OnClick;
    void OnClick(const PointerEvent& event) override;

protected:
    // For when the bundle has been read. `build` makes the picture and calls AddTarget for each of its targets; false
    // when it cannot be played.
    void Deliver(std::function<bool()> build);
    void AddTarget(SpriteClip& target);
    virtual void ClearPicture() = 0;
    // How the outcome's reports name the level.
    virtual std::string OutcomeLabel() const = 0;

    // Marks a target that was found in an earlier visit.
    virtual void ShowEarlierFind(SpriteClip& target) = 0;
    // Celebrates a find, which is saved already, and calls CheckComplete with `passed` when it has been seen.
    virtual void ShowFind(SpriteClip& target, bool passed) = 0;
    // `passed`: this find has passed the level.
    void CheckComplete(bool passed);
    void ShowProgress() override;
    virtual void OnPlayStarted() {}
    virtual void CloseTipWindow() {}

    void InitWindowOnAwake() override;
    void EndPlay() override;
    void MarkItem(ItemBase& item) override;
    void CloseGlassToolView() override;
    void KeepInSight(const ItemBase& item) const;
    // Where the magnifier moves the picture for that point of it, at the present zoom.
    virtual Vec2 PositionShowing(const PictureView& view, Vec2 point) const;

    const PictureTraits& traits;
    std::vector<PictureView*> views;
    Node* btn_glassTool = nullptr;
    std::optional<LevelProgress> progress;

private:
    // Opening
    bool PrepareTargets();
    // The least side of a tap area, in picture pixels.
    virtual float LeastTapSide() const;
    void FitTapArea(SpriteClip& target) const;
    Routine EnterAnimation() override;
    void StartGuide();

    // Finds
    SpriteClip* TargetAt(const std::vector<Node*>& hits) const;
    void ClickSuccessHandle(SpriteClip& target);

    // Hints
    void ShowSpotlight();

    // Outcome
    void ShowNextTip(bool passed);
    void NextButtonOnclick() override;
    void ShowCompleteWindow(bool immediate) override;

    std::vector<SpriteClip*> spriteClips;
    int clickErrorCount = 0;
};

} // namespace vistrel
