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
constexpr float tapeSeconds = 1.3f;

} // namespace

void OpenAnimation::Wake() {
    background = Child<Image>("Background");
    left = Child("left");
    right = Child("right");
    for (const char* name : {"b1", "b2", "b3"})
        tapes.push_back(Child(name));
    titleGroup = Child<CanvasGroup>("Title");
    titleText = Child<Label>("Title/text");
}

void OpenAnimation::Draw(float shut) {
    left->SetX(-left->Size().x * (1 - shut));
    right->SetX(right->Size().x * (1 - shut));
}

Routine OpenAnimation::Close() {
    SetNodeActive(true);
    tween::KillAll(this);
    tween::KillAll(titleGroup->GetNode());
    titleGroup->alpha = 0;
    Draw(0);
    for (Node* tape : tapes)
        tape->SetActive(false);
    tween::KillAll(background->GetNode());
    background->SetAlpha(0);
    tween::Fade(*background, 1, drawSeconds);
    for (Node* half : {left, right}) {
        tween::KillAll(*half);
        half->SetScale(1);
        tween::ScaleY(*half, 1.04f, drawSeconds).SetEase(Ease::InOutCubic).SetLoops(4, LoopType::Yoyo);
    }
    co_await tween::Value(this, 0, 1, drawSeconds, [this](float shut) { Draw(shut); });
}

void OpenAnimation::Announce(std::string text) {
    titleText->SetText(std::move(text));
    titleGroup->GetNode().SetScale(titleZoom);
    tween::Fade(*titleGroup, 1, titleFadeSeconds);
    tween::Scale(titleGroup->GetNode(), 1.f, titleFadeSeconds).SetEase(Ease::InOutCubic);
}

Routine OpenAnimation::ShowTitle(std::string title) {
    if (titleGroup->alpha > 0) {
        titleText->SetText(std::move(title));
    } else {
        co_await Seconds{0.3};
        Announce(std::move(title));
    }
    co_await Seconds{titleFadeSeconds + 1};
}

Routine OpenAnimation::Open() {
    tween::Fade(*titleGroup, 0, titleFadeSeconds);
    tween::Scale(titleGroup->GetNode(), titleZoom, titleFadeSeconds).SetEase(Ease::InOutCubic);
    tween::Fade(*background, 0, 1.15f).SetEase(Ease::InOutCubic).SetDelay(0.15f);
    for (Node* half : {left, right}) {
        tween::KillAll(*half);
        tween::ScaleY(*half, 1.04f, 0.5f).SetDelay(0.15f);
        tween::ScaleY(*half, 0.5f, drawSeconds).SetDelay(0.65f);
    }
    for (Node* tape : tapes) {
        tape->SetActive(true);
        tape->SetPosition({});
    }
    co_await Seconds{0.5};

    tween::Value(this, 1, 0, drawSeconds, [this](float shut) { Draw(shut); }).SetEase(Ease::InOutCubic);
    for (float side = 1; Node * tape : tapes) {
        const float angle = Radians(tape->Rotation());
        tween::Move(*tape, Vec2{std::cos(angle), std::sin(angle)} * (side * tape->Size().x), tapeSeconds);
        side = -side;
    }
    co_await Seconds{tapeSeconds};
    SetNodeActive(false);
}

} // namespace vistrel::stories
