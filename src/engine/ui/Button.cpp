#include "engine/ui/AnyButton.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"

namespace vistrel {
namespace {

constexpr float dipSeconds = 0.1f;
constexpr float reboundSeconds = 0.5f;

} // namespace

void Button::Wake() {
    if (Graphic* graphic = GetNode().Get<Graphic>())
        graphic->takesTaps = true;
}

bool Button::IsUsable() const {
    return interactable && IsRunning() && CanvasGroup::IsInteractable(GetNode());
}

void Button::Click() {
    if (!IsUsable())
        return;
    Any::I().onClick.Emit(*this);
    onClick.Emit();
}

void Button::OnClick(const PointerEvent&) {
    Click();
}

void Button::OnPress(const PointerEvent&) {
    if (IsUsable() && pressedScale != 1 && pressedScale > 0)
        BounceTo(pressedScale, dipSeconds);
}

void Button::OnRelease(const PointerEvent&) {
    if (dip == 1 && !bounce.IsActive())
        return;
    const Tween rebound = BounceTo(1, reboundSeconds).SetEase(Ease::OutElastic);
    if (const std::optional<Curve>& curve = Any::I().rebound)
        rebound.SetEase(*curve);
}

void Button::OnDisable() {
    if (dip != 1 || bounce.IsActive())
        BounceTo(1, 0).Complete();
}

Tween Button::BounceTo(float factor, float seconds) {
    bounce.Kill();
    bounce = tween::Value(this, dip, factor, seconds, [this](float value) {
        GetNode().SetScale(GetNode().Scale() / std::exchange(dip, value) * value);
    });
    return bounce.SetUnscaled();
}

void Toggle::Wake() {
    Button::Wake();
    SetOn(on);
    onClick.Add(this, [this] {
        SetOn(!on);
        onChanged.Emit(on);
    });
}

void Toggle::SetOn(bool value) {
    on = value;
    for (const auto& [name, shown] : {std::pair{"On", on}, std::pair{"Off", !on}})
        if (Node* look = GetNode().Find(name))
            look->SetActive(shown);
}

} // namespace vistrel
