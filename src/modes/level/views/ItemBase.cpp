#include "modes/level/views/ItemBase.h"

namespace vistrel {

Vec2 ItemBase::GetCenterWorldPosition() const {
    return (centerTf ? *centerTf : GetNode()).WorldPosition();
}

Vec2 ItemBase::GetCenterAnchorPosition() const {
    const Node* root = &GetNode();
    while (root->Parent() && root->tag != "Root")
        root = root->Parent();
    return root->ToLocal(GetCenterWorldPosition());
}

void ItemBase::PlaceAtSite(Vec2 spriteSize, Vec2 site, Vec2 srcRectSize, Vec2 scaling) {
    const Vec2 size = spriteSize * scaling;
    GetNode().SetSize(size);
    GetNode().SetPosition(site * scaling + (size - srcRectSize) * Vec2{0.5f, -0.5f});
}

} // namespace vistrel
