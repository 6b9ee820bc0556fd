#include "modes/level/views/TargetRings.h"

#include "core/audio/AudioManager.h"
#include "engine/scene/Templates.h"
#include "engine/ui/CanvasGroup.h"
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

void TargetRing::Surround(ItemBase& item) {
    Node& node = GetNode();
    const Vec2 area = item.GetRaycastRect().Size();
    const float side = std::max({area.x, area.y, SpriteClip::minLength}) * std::numbers::sqrt2_v<float> + margin;
    tween::KillAll(node);
    node.SetActive(true);
    node.SetSize({side, side});
    node.SetScale(0);
    group->alpha = 1;
    target = item;
    LateUpdate();
}

void TargetRing::LateUpdate() {
    if (target)
        GetNode().SetWorldPosition(target->GetCenterWorldPosition());
}

void TargetRing::Hide() {
    tween::KillAll(GetNode());
    tween::Fade(*group, 0, hideSeconds);
    tween::Scale(GetNode(), hideScale, hideSeconds).OnComplete([this] { SetNodeActive(false); });
}

void FindItem::Show(Node& pool, ItemBase& item) {
    FindItem& ring = Take(pool, "FindItem").GetOrAdd<FindItem>();
    ring.Surround(item);
    tween::Scale(ring.GetNode(), 1, growSeconds).SetEase(Ease::OutBack);
    tween::Delay(ring.GetNode(), growSeconds + staySeconds, [&ring] { ring.Hide(); });
}

FindScanItem& FindScanItem::Show(Node& pool, ItemBase& item, float scale) {
    FindScanItem& ring = Take(pool, "FindScanItem").GetOrAdd<FindScanItem>();
    AudioManager::I().PlaySound(AudioName::ScanResult);
    ring.Surround(item);
    ring.fullScale = scale;
    ring.Spring();
    return ring;
}

void FindScanItem::Spring() {
    tween::KillAll(GetNode());
    GetNode().SetScale(0);
    tween::Scale(GetNode(), fullScale, springSeconds).SetEase(Curves::I().ElasticityCurve);
}

} // namespace vistrel
