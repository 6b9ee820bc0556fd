#include "modes/challenge/endless/SpawnItem.h"

#include "core/config/EndlessTables.h"
#include "engine/ui/Image.h"

namespace vistrel::challenge {
namespace {

constexpr float swapSeconds = 0.2f; // each way
constexpr tween::ShakeStyle dragShake{.strength = 3, .vibrato = 5, .fadeOut = false};
constexpr tween::ShakeStyle settleShake{.strength = 3, .vibrato = 5};

} // namespace

std::span<const int> SpawnItem::Tags() const {
    return IsValid() ? spawnItemConfig->tag : std::span<const int>();
}

void SpawnItem::Adopt(const SpawnItemData& data, bool isCorner) {
    t.Kill();
    spawnItemData = data;
    if (isCorner)
        spawnItemData.position = (data.position + data.Footprint() / 2) * Vec2{1, -1};
    spawnItemConfig = EndlessTables::I().GetSpawnItemCfgForSpriteName(0, data.sprite->name);
    inActive = false;
    SetNodeActive(true);
}

void SpawnItem::ShowPicture() {
    Node& node = GetNode();
    node.name = spawnItemData.sprite->name;
    node.Get<Image>()->sprite = spawnItemData.sprite;
    node.SetSize(spawnItemData.sprite->Size());
    node.SetRotation(spawnItemData.rotation ? -90 : 0);
    node.SetPosition(spawnItemData.position);
}

void SpawnItem::SetSpriteClipInfo(const SpawnItemData& data) {
    Adopt(data, true);
    ShowPicture();
}

void SpawnItem::SetNewSpriteClipInfo(const SpawnItemData& data, bool special) {
    // One that is new from its template has no picture to shrink.
    if (!spawnItemData.sprite)
        GetNode().SetScale(0);
    Adopt(data, special);
    t = tween::Sequence(this)
            .Append(tween::Scale(GetNode(), 0, swapSeconds))
            .Call([this] { ShowPicture(); })
            .Append(tween::Scale(GetNode(), 1, swapSeconds));
}

void SpawnItem::Retire() {
    for (const Tween& motion : {t, tweener, stoptweener})
        motion.Kill();
    inActive = true;
}

void SpawnItem::Initialize() {
    Retire();
    GetNode().SetScale(1);
    SetNodeActive(false);
}

void SpawnItem::Hide() {
    Retire();
    t = tween::Scale(GetNode(), 0, swapSeconds).OnComplete([this] { SetNodeActive(false); });
}

void SpawnItem::ScaleAnimation(float duration) {
    t.Kill();
    GetNode().SetScale(0);
    t = tween::Scale(GetNode(), 1, duration);
}

void SpawnItem::StartShake() {
    constexpr float loopSeconds = 5;
    stoptweener.Kill();
    if (tweener.IsActive())
        tweener.Resume();
    else if (!inActive)
        tweener = tween::Shake(GetNode(), loopSeconds, dragShake).SetLoops(Forever);
}

void SpawnItem::StopShake() {
    tweener.Pause();
    if (!inActive)
        stoptweener = tween::Shake(GetNode(), 1, settleShake);
}

} // namespace vistrel::challenge
