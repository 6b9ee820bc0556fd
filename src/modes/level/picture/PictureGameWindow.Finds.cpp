// From a tap on the picture to a find or a miss, and the star's flight to the bar.

#include "modes/level/picture/PictureGameWindow.h"
#include "core/audio/AudioManager.h"
#include "engine/input/Input.h"
#include "modes/level/picture/PictureTraits.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/picture/TargetBar.h"
#include "modes/level/picture/TargetTip.h"
#include "modes/level/views/ErrorItem.h"
#include "modes/level/views/TargetRings.h"
#include "shell/windows/effects/EffectManager.h"

namespace vistrel {
namespace {

constexpr float hopScale = 1.25f;
constexpr float hopSeconds = 0.16f;
constexpr float zoomOutDelay = 0.6f;
constexpr float zoomOutSeconds = 0.5f;

} // namespace

void PictureGameWindow::OnClick(const PointerEvent& event) {
    const std::vector<Node*> hits = Input::I().RayCast(event.screenPixel);
    if (!IsInGame || hits.empty() || !hits.front()->IsWithin(m_View->GetNode()))
        return;
    m_Tip->CloseTipWindow();

    SpriteClip* target = TargetAt(hits, event.world);
    if (target && !GetErrorItem().Activate())
        ClickSuccessHandle(*target);
    else if (target || std::ranges::count(hits, missAreaTag, &Node::tag) > 0)
        ClickFailHandle(event.screenPixel);
}

// Where tap areas overlap, the player means what a hint points at, or else the nearest.
SpriteClip* PictureGameWindow::TargetAt(const std::vector<Node*>& hits, Vec2 world) const {
    const auto distance = [&](const SpriteClip& target) {
        return zoomedItem == &target ? 0 : (target.GetCenterWorldPosition() - world).Length();
    };
    SpriteClip* nearest = nullptr;
    for (const Node* hit : hits)
        if (SpriteClip* target = hit->tag == SpriteClip::tapAreaTag ? hit->GetAbove<SpriteClip>() : nullptr)
            if (!nearest || distance(*target) < distance(*nearest))
                nearest = target;
    return nearest;
}

void PictureGameWindow::ClickFailHandle(Vec2 screenPixel) {
    AudioManager::I().PlaySound(AudioName::SecondError);
    AudioManager::I().PlayVibrate();
    if (ErrorItem& mark = GetErrorItem(); mark.Activate())
        mark.Shake();
    else
        mark.Show(screenPixel);
}

void PictureGameWindow::ClickSuccessHandle(SpriteClip& target) {
    const bool wasPassed = progress->IsPassed();
    target.Complete();
    SendAdjust_FoundItem(target.index);
    progress->RecordFind(target.id);
    ComputeStarCount(FoundCount());

    CheckCloseGlassToolView(target);
    m_Scanner->Forget(target);
    if (zoomedItem == &target) {
        zoomedItem = nullptr;
        tween::Delay(play.get(), zoomOutDelay, [this] {
            if (!zoomedItem && Input::I().Touches().empty())
                m_View->GlideTo(1, {}, zoomOutSeconds);
        });
    }
    Celebrate(target);
    FlyToBar(target, progress->IsPassed() && !wasPassed);
}

void PictureGameWindow::Celebrate(SpriteClip& target) {
    Node& node = target.GetNode();
    node.MoveToFront();
    tween::Scale(node, node.Scale() * hopScale, hopSeconds).SetLoops(2, LoopType::Yoyo);
    AudioManager::I().PlaySound(AudioName::FindItem);
    EffectManager::I().PlayStarBoomParticle(target.GetCenterWorldPosition());
    FindItem::Show(*m_Rings, target);
}

// Targets and entries last as long as the play does.
void PictureGameWindow::FlyToBar(SpriteClip& target, bool passed) {
    ShowingItem_FindObj& entry = *m_Bar->GetShowingItemForID(target.id);
    if (!traits.showStarAnim)
        return Land(entry, passed);
    m_Bar->MoveShowingItemToCenter(entry);
    EffectManager::I().PlayStarMoveParticle(target.GetCenterWorldPosition(), m_Bar->LandingPoint(entry), play.get(),
                                            [this, &entry, passed] { Land(entry, passed); });
}

void PictureGameWindow::Land(ShowingItem_FindObj& entry, bool passed) {
    constexpr float secondsToSeeTheTick = 0.6f;
    EffectManager::I().PlayStarBoomParticle(entry.GetCenterWorldPosition());
    entry.Complete(true);
    CheckComplete(passed);
    tween::Delay(play.get(), secondsToSeeTheTick, [this] {
        if (m_Bar->CompletedCount() == FoundCount())
            m_Bar->CheckShowingItemsOnCenter();
    });
}

} // namespace vistrel
