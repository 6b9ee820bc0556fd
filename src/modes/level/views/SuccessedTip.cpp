#include "modes/level/views/SuccessedTip.h"

#include "engine/ui/Image.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {

void SuccessedTip::Show(Vec2 position, Node* target) {
    onUsed = true;
    Node& node = GetNode();
    node.SetParent(target ? *target->Parent() : UICenterMasterManager::I().CanvasTf());
    if (target)
        node.SetWorldPosition(target->ToWorld(target->LocalRect().Center() + position));
    else
        node.SetPosition(position);
    node.Get<Image>()->fillAmount = 1;
    node.SetActive(true);
}

// Spares: nothing in the game calls these.
void SuccessedTip::Hide() {
    onUsed = false;
    tween::KillAll(GetNode());
    SetNodeActive(false);
}

} // namespace vistrel
