#include "shell/windows/widgets/IdleMotion.h"

#include "engine/base/Time.h"
#include "engine/input/Input.h"

namespace vistrel {

void IdleMotion::OnEnable() {
    shownAt = Time::UnscaledNow();
    strength = 1;
}

bool IdleMotion::IsTired() const {
    constexpr double livelySeconds = 5;
    return !ceaseless && std::min(Input::I().IdleSeconds(), Time::UnscaledNow() - shownAt) > livelySeconds;
}

void IdleMotion::Update() {
    constexpr float fadeSeconds = 1;
    Node& node = GetNode();
    if (StandsStill())
        return;
    const float delta = Time::UnscaledDelta();
    strength = Clamp01(strength + (IsTired() ? -delta : delta) / fadeSeconds);
    phase = std::fmod(phase + delta / period, 1.f);
    const float lastWave = std::exchange(wave, strength * std::sin(2 * Pi * phase));
    if (spin != 0)
        node.SetRotation(node.Rotation() + spin * strength * delta);
    if (bob != 0)
        node.SetY(node.Position().y + bob * (wave - lastWave));
    if (pulse != 0)
        node.SetScale(node.Scale() * ((1 + pulse * wave) / (1 + pulse * lastWave)));
}

} // namespace vistrel
