#include "modes/level/views/OpenAnimation.h"

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace vistrel {
namespace {

constexpr float swaySeconds = 0.5f;
constexpr float sway = 1.04f;
constexpr float titleSeconds = 0.3f;
constexpr float titleZoom = 1.1f;

Tween Eased(const Tween& tween) {
    return tween.SetEase(Ease::InOutCubic);
}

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

std::array<std::pair<Node*, float>, 2> OpenAnimation::Halves() const {
    return {{{left, -left->Size().x}, {right, right->Size().x}}};
}

void OpenAnimation::Close() {
    SetNodeActive(true);
    for (Node* tape : tapes)
        tape->SetActive(false);
    tween::KillAll(background->GetNode());
    tween::Fade(*background, 1, closeSeconds);
    for (const auto& [half, aside] : Halves()) {
        tween::KillAll(*half);
        half->SetX(aside);
        half->SetScale(1);
        tween::MoveX(*half, 0, closeSeconds);
        Eased(tween::ScaleY(*half, sway, swaySeconds)).SetLoops(4, LoopType::Yoyo);
    }
    tween::KillAll(titleGroup->GetNode());
    titleGroup->alpha = 0;
    titleGroup->GetNode().SetScale(titleZoom);
}

void OpenAnimation::ShowTitle(std::string title) {
    titleText->SetText(std::move(title));
    tween::KillAll(titleGroup->GetNode());
    Eased(tween::Fade(*titleGroup, 1, titleSeconds)).SetDelay(titleSeconds);
    Eased(tween::Scale(titleGroup->GetNode(), 1, titleSeconds)).SetDelay(titleSeconds);
}

Routine OpenAnimation::Open() {
    constexpr float delay = 0.5f;
    constexpr float lead = 0.15f;
    constexpr float tapeSeconds = 1.3f;
    for (const auto& [half, aside] : Halves()) {
        tween::KillAll(*half);
        Eased(tween::MoveX(*half, aside, closeSeconds)).SetDelay(delay);
        tween::Sequence(*half)
            .Wait(lead)
            .Append(tween::ScaleY(*half, sway, swaySeconds))
            .Append(tween::ScaleY(*half, 0.5f, closeSeconds));
    }
    tween::Fade(*titleGroup, 0, titleSeconds);
    Eased(tween::Scale(titleGroup->GetNode(), titleZoom, titleSeconds));
    Eased(tween::Fade(*background, 0, tapeSeconds - lead)).SetDelay(lead);

    // Each tape crosses the screen along its own length, from one side or the other. Tilted, it needs some more way.
    for (float side = 1; Node * tape : tapes) {
        const float reach = side * (tape->Size().x + GetNode().Size().x * 1.1f) / 2;
        const float angle = Radians(tape->Rotation());
        const Vec2 end = Vec2{std::cos(angle), std::sin(angle)} * reach;
        tape->SetActive(true);
        tape->SetPosition(-end);
        tween::Move(*tape, end, tapeSeconds).SetDelay(delay);
        side = -side;
    }
    co_await Seconds{delay + tapeSeconds};
    SetNodeActive(false);
}

} // namespace vistrel
