#include "modes/puzzle/fixgame/FixGameViews.h"

#include "engine/ui/Image.h"
#include "shell/windows/Curves.h"

namespace vistrel {

void FixGameQuestion::Show(bool animate, Action onFinish) {
    isCompeleted = true;
    TurnInto(*Child("Complete"), animate ? 0.2f : 0, std::move(onFinish));
}

void FixGameQuestion::Forbid(bool animate) {
    isForbid = true;
    TurnInto(*Child("Forbid"), animate ? 0.3f : 0, {});
}

void FixGameQuestion::TurnInto(Node& image, float shrinkSeconds, Action onFinish) {
    Node& open = *Child("UnComplete");
    se.Kill();
    image.SetActive(true);
    if (shrinkSeconds == 0)
        return open.SetActive(false);
    image.SetScale(0);
    se = tween::Sequence(this)
             .Append(tween::Scale(open, 0, shrinkSeconds))
             .Append(tween::Scale(image, 1, 2 * shrinkSeconds).SetEase(Curves::I().ElasticityCurve))
             .OnComplete([&open, onFinish] {
                 open.SetActive(false);
                 Invoke(onFinish);
             });
}

void FixGameSuccessTip::Show(const Node& clip) {
    constexpr float fillSeconds = 0.7f;
    Image& image = GetNode().GetOrAdd<Image>();
    onUsed = true;
    SetNodeActive(true);
    target = clip;
    LateUpdate();
    image.fillAmount = 0;
    seq = tween::Sequence(this).Append(tween::Fill(image, 1, fillSeconds)).Wait(1).OnComplete([this] {
        onUsed = false;
        SetNodeActive(false);
    });
}

void FixGameSuccessTip::LateUpdate() {
    if (target)
        GetNode().SetWorldPosition(target->WorldBounds().Center());
}

} // namespace vistrel
