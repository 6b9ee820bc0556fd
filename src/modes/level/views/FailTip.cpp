#include "modes/level/views/FailTip.h"

#include "engine/draw/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {
namespace {

constexpr float popSeconds = 0.22f;
constexpr float staySeconds = 0.3f;
constexpr float driftSeconds = 0.4f;
constexpr float driftUnits = 90;

} // namespace

void FailTip::Show(Vec2 screenPixel, Node* targetParent) {
    fail.Kill();
    Node& node = GetNode();
    node.SetParent(targetParent ? *targetParent : UICenterMasterManager::I().CanvasTf());
    node.SetActive(true);
    node.SetWorldPosition(Screen::I().ToWorld(screenPixel));
    node.SetScale(0);
    CanvasGroup& group = node.GetOrAdd<CanvasGroup>();
    group.alpha = 1;
    fail = tween::Sequence(this)
               .Append(tween::Scale(node, 1, popSeconds).SetEase(Ease::OutBack))
               .Wait(staySeconds)
               .Append(tween::MoveY(node, node.Position().y + driftUnits, driftSeconds).SetEase(Ease::InQuad))
               .Join(tween::Fade(group, 0, driftSeconds))
               .OnComplete([this] { SetNodeActive(false); });
}

} // namespace vistrel
