#pragma once

#include "core/base/MMEventManager.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Node.h"

namespace vistrel {

class Image;

// Asks for copies of an icon to fly to their counter.
struct ItemCollectEvent {
    static void Trigger(SpritePtr itemIcon, Vec2 spawnPosition, Node& target, int quantity);

    SpritePtr ItemIcon;
    Vec2 SpawnPosition; // in world units
    Ref<Node> TargetTransform;
    int Quantity = 0;
};

// Plays those flights in front of all windows. It lifts the counter up to itself meanwhile, so that no window hides it.
class ItemCollectManager : public Component, public MMEventListener<ItemCollectEvent> {
public:
    static constexpr float FlyTime = 1;

    void Wake() override;
    void Update() override;
    void OnMMEvent(const ItemCollectEvent& event) override;

private:
    struct TempItem {
        Ref<Node> Item;
        Ref<Node> TargetParent;
        int siblingIndex;
        double ReturnTime;
    };

    void Lift(Node& target);
    void SetItem(const ItemCollectEvent& event);
    Image& GetItem();

    std::vector<Image*> Items;
    std::vector<TempItem> _tempItems;
};

} // namespace vistrel
