#include "engine/ui/BoxCollider.h"

#include "engine/base/Single.h"
#include "engine/ui/SpriteRenderer.h"

namespace vistrel {
namespace {

struct RunningColliders : Single<RunningColliders> {
    std::vector<BoxCollider*> all;
};

} // namespace

Rect BoxCollider::LocalRect() const {
    const SpriteRenderer* sprite = GetNode().Get<SpriteRenderer>();
    const Rect drawn = sprite ? sprite->LocalRect() : Rect{};
    return Rect::Around(drawn.Center() + offset, size.value_or(drawn.Size()));
}

bool BoxCollider::Contains(Vec2 world) const {
    return GetNode().World().Determinant() != 0 && LocalRect().Contains(GetNode().ToLocal(world));
}

std::vector<BoxCollider*> BoxCollider::AllAt(Vec2 world, int layerMask) {
    std::vector<BoxCollider*> hits;
    for (BoxCollider* box : RunningColliders::I().all)
        if ((layerMask >> (box->GetNode().layer & 31)) & 1 && box->Contains(world))
            hits.push_back(box);
    std::ranges::stable_sort(hits, {}, [world](const BoxCollider* box) {
        const SpriteRenderer* sprite = box->GetNode().Get<SpriteRenderer>();
        return std::pair(sprite ? -int64_t{sprite->sortingOrder} : 0, (box->WorldBounds().Center() - world).Length());
    });
    return hits;
}

BoxCollider* BoxCollider::TopAt(Vec2 world, int layerMask) {
    const std::vector<BoxCollider*> hits = AllAt(world, layerMask);
    return hits.empty() ? nullptr : hits.front();
}

void BoxCollider::OnEnable() {
    RunningColliders::I().all.push_back(this);
}

void BoxCollider::OnDisable() {
    std::erase(RunningColliders::I().all, this);
}

} // namespace vistrel
