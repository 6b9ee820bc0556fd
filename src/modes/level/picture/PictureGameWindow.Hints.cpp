// The magnifier, and what the guides may do to the picture.

#include "modes/level/picture/PictureGameWindow.h"

#include "modes/level/BaseGameWindow.h"
#include "modes/level/picture/BoosterCount.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/views/ErrorItem.h"
#include "modes/level/views/GlassToolShowingItem.h"
#include "modes/level/views/ItemBase.h"
#include "modes/level/views/SpriteClip.h"

namespace vistrel {
namespace {

constexpr float zoomSeconds = 0.25f;
constexpr float sightUnits = 220; // how far from its place a marked target may stray
constexpr float catchUpSeconds = 0.6f;

} // namespace

// The magnifier

SpriteClip* PictureGameWindow::FindOneItem() {
    const auto open = std::ranges::find(spriteClips, false, &SpriteClip::completed);
    return open == spriteClips.end() ? nullptr : FindTargetItem((*open)->id);
}

SpriteClip* PictureGameWindow::FindTargetItem(int id) {
    const auto found = std::ranges::find(spriteClips, id, &SpriteClip::id);
    if (found == spriteClips.end() || (*found)->completed)
        return nullptr;
    boosters.currentTagetID = (*found)->targetSpriteName;
    return *found;
}

void PictureGameWindow::MarkItem(ItemBase& item) {
    boosters.targetGlassItem = item;
    item.GetNode().MoveToFront();
    CloseZoom(true);
    HoldTaps(true);
    MoveToSpriteClipSite(item, [this] { ShowSpotlight(); });
}

void PictureGameWindow::ShowSpotlight() {
    HoldTaps(false);
    if (!boosters.targetGlassItem)
        return;
    CloseScroll(true);
    GlassToolShowingItem::Fetch().ShowWithin(GetNode(), boosters.targetGlassItem->GetRaycastRect(),
                                             View().RestScale() * View().Zoom());
}

void PictureGameWindow::CloseGlassToolView() {
    BaseGameWindow::CloseGlassToolView();
    CloseZoom(false);
    CloseScroll(false);
}

Vec2 PictureGameWindow::PositionShowing(const PictureView& view, Vec2 point) const {
    return traits.magnifierZooms ? view.PositionFor(view.Zoom(), point) : view.PositionInFocus(point);
}

// A target may move, and the window's size change.
void PictureGameWindow::KeepInSight(const ItemBase& item) const {
    const Vec2 position = PositionShowing(View(), item.GetCenterAnchorPosition());
    if (!View().IsGliding() && (position - View().Content().Position()).Length() > sightUnits)
        View().SlideTo(position, catchUpSeconds);
}

// For the guides

void PictureGameWindow::MoveToSpriteClipSite(ItemBase& item, Action onComplete) {
    CloseScroll(true);
    const Vec2 point = item.GetCenterAnchorPosition();
    for (PictureView* view : views)
        if (traits.magnifierZooms)
            view->GlideTo(PictureView::findTargetScale, point, zoomSeconds);
        else
            view->SlideTo(PositionShowing(*view, point), zoomSeconds);
    tween::Delay(play.get(), zoomSeconds, [this, onComplete] {
        CloseScroll(false);
        Invoke(onComplete);
    });
}

void PictureGameWindow::CloseZoom(bool close) {
    View().AllowZoom(!close);
}

void PictureGameWindow::CloseScroll(bool close) {
    for (PictureView* view : views)
        view->AllowPan(!close);
}

void PictureGameWindow::Tutor_Zoom(float seconds) {
    for (PictureView* view : views)
        view->DemonstrateZoom(seconds);
}

const Node* PictureGameWindow::Tutor_Picture() const {
    return &View().GetNode();
}

} // namespace vistrel
