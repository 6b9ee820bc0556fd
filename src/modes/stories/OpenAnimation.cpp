#include "modes/stories/OpenAnimation.h"

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace vistrel::stories {
namespace {

constexpr float titleFadeSeconds = 0.3f;
constexpr float titleZoom = 1.1f;

} // namespace

void OpenAnimation::Wake() {
    background = Child<Image>("Background");
    left = Child("left");
    right = Child("right");
    titleGroup = Child<CanvasGroup>("Title");
    titleText = Child<Label>("Title/text");
}

void OpenAnimation::Draw(float shut) {
    left->SetX(-left->Size().x * (1 - shut));
    right->SetX(right->Size().x * (1 - shut));
    background->SetAlpha(shut);
}

Routine OpenAnimation::Close() {
    SetNodeActive(true);
    tween::KillAll(this);
    tween::KillAll(titleGroup->GetNode());
    titleGroup->alpha = 0;
    Draw(0);
    for (Node* half : {left, right}) {
        tween::KillAll(*half);
        half->SetScale(1);
        tween::ScaleY(*half, 1.04f, drawSeconds).SetEase(Ease::InOutCubic).SetLoops(4, LoopType::Yoyo);
    }
    co_await tween::Value(this, 0, 1, drawSeconds, [this](float shut) { Draw(shut); });
}

Routine OpenAnimation::ShowTitle(std::string title) {
    titleText->SetText(std::move(title));
    titleGroup->GetNode().SetScale(titleZoom);
    co_await Seconds{0.3};
    tween::Fade(*titleGroup, 1, titleFadeSeconds);
    tween::Scale(titleGroup->GetNode(), 1.f, titleFadeSeconds).SetEase(Ease::InOutCubic);
    co_await Seconds{titleFadeSeconds + 1};
}

Routine OpenAnimation::Open() {
    tween::Fade(*titleGroup, 0, titleFadeSeconds);
    tween::Scale(titleGroup->GetNode(), titleZoom, titleFadeSeconds).SetEase(Ease::InOutCubic);
    co_await Seconds{0.5};
    co_await tween::Value(this, 1, 0, 1.3f, [this](float shut) { Draw(shut); }).SetEase(Ease::InOutCubic);
    SetNodeActive(false);
}

} // namespace vistrel::stories
