#include "shell/shop/acquire/ItemCollectManager.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "engine/ui/Image.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {
namespace {

constexpr const char* nodeName = "ItemCollectManager";
constexpr float RandomRange = 0.2f;
constexpr float restSeconds = 1;
constexpr float shakeScale = 0.95f;
constexpr float shakeSeconds = 0.08f;

void WindowShake(Node& target) {
    tween::Sequence(target)
        .Wait(ItemCollectManager::FlyTime)
        .Call([] { AudioManager::I().PlaySound(AudioName::Collect); })
        .Append(tween::Scale(target, shakeScale, shakeSeconds))
        .Append(tween::Scale(target, 1, shakeSeconds));
}

} // namespace

void ItemCollectEvent::Trigger(SpritePtr itemIcon, Vec2 spawnPosition, Node& target, int quantity) {
    if (Node& root = UICenterMasterManager::I().UITopWidowRoot(); !root.Find(nodeName))
        root.AddChild(nodeName).Add<ItemCollectManager>();
    MMEventManager::TriggerEvent(ItemCollectEvent{std::move(itemIcon), spawnPosition, target, quantity});
}

void ItemCollectManager::Wake() {
    GetNode().SetMirror(true);
    EventRegister::MMEventStartListening<ItemCollectEvent>(this);
}

void ItemCollectManager::OnMMEvent(const ItemCollectEvent& event) {
    Lift(*event.TargetTransform);
    for (int i = 0; i < event.Quantity; ++i)
        SetItem(event);
    if (event.Quantity > 0)
        WindowShake(*event.TargetTransform);
}

void ItemCollectManager::Lift(Node& target) {
    const double returnTime = Time::Now() + FlyTime + restSeconds;
    const auto lifted = std::ranges::find_if(_tempItems, [&](const TempItem& item) { return item.Item == &target; });
    if (lifted != _tempItems.end()) {
        lifted->ReturnTime = returnTime;
        return;
    }
    _tempItems.push_back({target, target.Parent(), target.SiblingIndex(), returnTime});
    target.SetParent(GetNode(), Node::Keep::World);
}

void ItemCollectManager::SetItem(const ItemCollectEvent& event) {
    Image& copy = GetItem();
    copy.sprite = event.ItemIcon;
    copy.SetNativeSize();

    Node& node = copy.GetNode();
    node.SetActive(true);
    node.SetScale(1);
    node.MoveToFront();
    const Vec2 offset{Random::Range(-RandomRange, RandomRange), Random::Range(-RandomRange, RandomRange)};
    node.SetWorldPosition(event.SpawnPosition + offset);
    tween::MoveWorld(node, event.TargetTransform->WorldPosition(), FlyTime).SetEase(Ease::InCubic);
    tween::Scale(node, 0, FlyTime).SetEase(Ease::InQuint).OnComplete([&node] { node.SetActive(false); });
}

Image& ItemCollectManager::GetItem() {
    const auto idle = std::ranges::find_if(Items, [](const Image* item) { return !item->GetNode().IsActiveSelf(); });
    return idle != Items.end() ? **idle : *Items.emplace_back(&GetNode().AddChild("Item").Add<Image>());
}

// A counter does not outstay its window: it goes back at once when that is hidden, and is dropped when it has gone.
void ItemCollectManager::Update() {
    const auto due = std::ranges::find_if(_tempItems, [](const TempItem& item) {
        return item.ReturnTime <= Time::Now() || !item.TargetParent || !item.TargetParent->IsActive();
    });
    if (due == _tempItems.end())
        return;
    if (due->Item && due->TargetParent) {
        due->Item->SetParent(*due->TargetParent, Node::Keep::World);
        due->Item->SetSiblingIndex(due->siblingIndex);
    } else if (due->Item) {
        due->Item->Destroy();
    }
    _tempItems.erase(due);
}

} // namespace vistrel
