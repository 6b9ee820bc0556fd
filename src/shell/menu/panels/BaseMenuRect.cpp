#include "shell/menu/panels/BaseMenuRect.h"

#include "engine/ui/CanvasGroup.h"

namespace vistrel {
namespace {

constexpr float riseDistance = 1000;

} // namespace

void BaseMenuRect::Show(Action onComplete) {
    SetNodeActive(true);
    CanvasGroup& group = GetNode().GetOrAdd<CanvasGroup>();
    group.alpha = 0;
    GetNode().SetY(-riseDistance);
    entry.Kill();
    entry = tween::Sequence(this)
                .Append(tween::MoveY(GetNode(), 0, moveSeconds).SetEase(Ease::OutCubic))
                .Join(tween::Fade(group, 1, moveSeconds))
                .OnComplete(std::move(onComplete));
}

void BaseMenuRect::Hide() {
    entry.Kill();
    SetNodeActive(false);
}

} // namespace vistrel
