#include "modes/level/views/TargetRings.h"

#include "core/audio/AudioManager.h"
#include "engine/scene/Templates.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "modes/level/views/SpriteClip.h"
#include "shell/windows/Curves.h"

#include <numbers>

namespace vistrel {
namespace {

constexpr float margin = 10;
constexpr float growSeconds = 0.3f;
constexpr float staySeconds = 2;
constexpr float springSeconds = 1;
constexpr float hideSeconds = 0.3f;
constexpr float hideScale = 1.5f;

} // namespace

void TargetRing::Wake() {
    group = &GetNode().GetOrAdd<CanvasGroup>();
}

Node& TargetRing::Take(Node& pool, std::string_view templateName) {
    for (const auto& ring : pool.Children())
        if (ring->name == templateName && !ring->IsActiveSelf() && !ring->IsDoomed())
            return *ring;
    Node& ring = Templates::I().Instantiate(Concat("UIPrefab/", templateName), pool);
    ring.name = templateName;
    return ring;
}

void TargetRing::Surround(ItemBase& item, const Options& options) {
    Node& node = GetNode();
    tween::KillAll(node);
    node.SetActive(true);
    node.SetScale(0);
    group->alpha = 1;
    target = item;
    m_FollowTf = options.followTf;
    onComplete = options.onComplete;
    oldParent = options.parent ? item.GetNode().Parent() : nullptr;
    if (options.parent)
        item.GetNode().SetParent(*options.parent, Node::Keep::World);
    LateUpdate();
}

void TargetRing::LateUpdate() {
    if (target) {
        const Vec2 area = target->GetRaycastRect().Size();
        const float side = std::max({area.x, area.y, SpriteClip::minLength}) * std::numbers::sqrt2_v<float> + margin;
        GetNode().SetSize({side, side});
    }
    if (m_FollowTf)
        GetNode().SetWorldPosition(m_FollowTf->WorldPosition());
    else if (target)
        GetNode().SetWorldPosition(target->GetCenterWorldPosition());
}

void TargetRing::Hide() {
    if (target && oldParent)
        target->GetNode().SetParent(*std::exchange(oldParent, nullptr), Node::Keep::World);
    tween::KillAll(GetNode());
    // They also go behind a result that follows the last find.
    tween::Fade(*group, 0, hideSeconds).SetUnscaled();
    tween::Scale(GetNode(), hideScale, hideSeconds).SetUnscaled().OnComplete([this] {
        SetNodeActive(false);
        Invoke(std::exchange(onComplete, {}));
    });
}

void FindItem::Show(Node& pool, ItemBase& item) {
    Show(pool, item, true, {});
}

void FindItem::Show(Node& pool, ItemBase& item, bool findColor, const Options& options) {
    FindItem& ring = Take(pool, "FindItem").GetOrAdd<FindItem>();
    ring.Surround(item, options);
    ring.GetNode().Get<Image>()->SetSprite(findColor ? "finding/ring_found" : "ui/ring");
    tween::Scale(ring.GetNode(), 1, growSeconds).SetEase(Ease::OutBack).SetDelay(options.delay).SetUnscaled();
    tween::Delay(ring.GetNode(), options.delay + growSeconds + staySeconds, [&ring] { ring.Hide(); }).SetUnscaled();
}

FindScanItem& FindScanItem::Show(Node& pool, ItemBase& item, float scale) {
    return Show(pool, item, scale, {});
}

FindScanItem& FindScanItem::Show(Node& pool, ItemBase& item, float scale, const Options& options) {
    FindScanItem& ring = Take(pool, "FindScanItem").GetOrAdd<FindScanItem>();
    AudioManager::I().PlaySound(AudioName::ScanResult);
    ring.Surround(item, options);
    tween::Scale(ring.GetNode(), scale, springSeconds).SetEase(Curves::I().ElasticityCurve).SetDelay(options.delay);
    return ring;
}

} // namespace vistrel
