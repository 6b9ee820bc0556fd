#include "modes/cases/play/OpenAnimation.h"

#include "engine/motion/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

#include <numbers>

namespace vistrel::cases {
namespace {

constexpr Vec2 halfShare{812.f / 1080, 2169.f / 1920};
constexpr float slideSeconds = 0.6f;
constexpr float swaySeconds = 0.5f;
constexpr float sway = 1.04f;
constexpr float titleSeconds = 0.3f;
constexpr float titleZoom = 1.1f;

Tween Eased(const Tween& tween) {
    return tween.SetEase(Ease::InOutCubic);
}

} // namespace

void OpenAnimation::Wake() {
    open_root = Child("open_root");
    bg_node = Field("bg_node");
    title_node = Field("title_node");
    bar_node = Field("bar_node");
    halves = {{Field("left"), -1.f}, {Field("right"), 1.f}};
    for (const auto& bar : bar_node->Children())
        barPos.push_back(bar->Position());
}

float OpenAnimation::HalfX(float side, bool isShut) const {
    return side * GetNode().Size().x * (1 + (isShut ? -halfShare.x : halfShare.x)) / 2;
}

Routine OpenAnimation::Close(std::string title, Action closeAll) {
    open_root->SetActive(true);
    bar_node->SetActive(false);
    tween::KillAll(bg_node);
    tween::Fade(*bg_node->Get<Image>(), 1, slideSeconds);
    for (const auto& [half, side] : halves) {
        tween::KillAll(half);
        half->SetSize(GetNode().Size() * halfShare);
        half->SetX(HalfX(side, false));
        half->SetScale(1);
        tween::MoveX(*half, HalfX(side, true), slideSeconds);
        tween::Sequence(half)
            .Append(Eased(tween::ScaleY(*half, sway, slideSeconds)))
            .Append(Eased(tween::ScaleY(*half, 1, swaySeconds)))
            .Append(Eased(tween::ScaleY(*half, sway, swaySeconds)))
            .Append(Eased(tween::ScaleY(*half, 1, swaySeconds)));
    }
    CanvasGroup& plate = *title_node->Get<CanvasGroup>();
    tween::KillAll(title_node);
    title_node->Child<Label>("text")->SetText(std::move(title));
    title_node->SetScale(titleZoom);
    plate.alpha = 0;
    Eased(tween::Fade(plate, 1, titleSeconds)).SetDelay(titleSeconds);
    Eased(tween::Scale(*title_node, 1, titleSeconds)).SetDelay(titleSeconds);

    co_await Seconds{slideSeconds + swaySeconds};
    closeAll();
    co_await Seconds{2 * swaySeconds};
}

Routine OpenAnimation::Open() {
    constexpr float delay = 0.5f;
    constexpr float lead = 0.15f;
    constexpr float barSeconds = 1.3f;
    for (const auto& [half, side] : halves) {
        Eased(tween::MoveX(*half, HalfX(side, false), slideSeconds)).SetDelay(delay);
        tween::Sequence(half)
            .Wait(lead)
            .Append(tween::ScaleY(*half, sway, swaySeconds))
            .Append(tween::ScaleY(*half, 0.5f, slideSeconds));
    }
    tween::Fade(*title_node->Get<CanvasGroup>(), 0, titleSeconds);
    Eased(tween::Scale(*title_node, titleZoom, titleSeconds));
    Eased(tween::Fade(*bg_node->Get<Image>(), 0, barSeconds - lead)).SetDelay(lead);

    // Each bar crosses the screen along its own length.
    bar_node->SetActive(true);
    for (int index = 0; index < bar_node->ChildCount(); ++index) {
        Node& bar = bar_node->ChildAt(index);
        tween::KillAll(bar);
        const float travel = (index % 2 == 0 ? 1 : -1) * (bar.Size().x + GetNode().Size().x);
        const float angle = bar.Rotation() * std::numbers::pi_v<float> / 180;
        const Vec2 way = Vec2{std::cos(angle), std::sin(angle)} * travel;
        bar.SetPosition(barPos[index] - way / 2);
        tween::Move(bar, barPos[index] + way / 2, barSeconds).SetDelay(delay);
    }
    co_await Seconds{delay + barSeconds};
    open_root->SetActive(false);
}

} // namespace vistrel::cases
