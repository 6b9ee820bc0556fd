#include "finding/views/ItemBase.h"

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

} // namespace vistrel
