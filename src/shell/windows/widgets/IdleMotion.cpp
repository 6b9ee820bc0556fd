#include "shell/windows/widgets/IdleMotion.h"

#include "engine/base/Time.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {
namespace {

// A paused level stands still, so that it has nothing to draw.
bool IsBehindPause(const Node& node) {
    const UICenterMasterManager* windows = UICenterMasterManager::Find();
    return windows && windows->HasWindowShown(WindowID_Pause) && !node.IsWithin(windows->UITopWidowRoot());
}

} // namespace

void IdleMotion::Update() {
    Node& node = GetNode();
    if (IsBehindPause(node))
        return;
    phase = std::fmod(phase + Time::UnscaledDelta() / period, 1.f);
    const float lastWave = std::exchange(wave, std::sin(2 * Pi * phase));
    if (spin != 0)
        node.SetRotation(node.Rotation() + spin * Time::UnscaledDelta());
    if (bob != 0)
        node.SetY(node.Position().y + bob * (wave - lastWave));
    if (pulse != 0)
        node.SetScale(node.Scale() * ((1 + pulse * wave) / (1 + pulse * lastWave)));
}

} // namespace vistrel
