#include "modes/level/views/GlassTip.h"

#include "engine/ui/Image.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {
namespace {

constexpr float fillSeconds = 0.8f;
constexpr float fadeSeconds = 0.5f;

} // namespace

void GlassTip::Show(Vec2 position, Node& targetParent, bool special) {
    Hide();
    Node& node = GetNode();
    node.SetParent(targetParent);
    node.SetPosition(position);
    Node* parent = targetParent.Parent();
    if (parent && special)
        parent = parent->Parent();
    node.SetParent(parent ? *parent : UICenterMasterManager::I().CanvasTf(), Node::Keep::World);
    node.SetActive(true);

    Image& image = *node.Get<Image>();
    const auto draw = [&image](float seconds) {
        image.fillAmount = Clamp01(seconds / fillSeconds);
        image.SetAlpha(1 - Clamp01((seconds - fillSeconds) / fadeSeconds));
    };
    draw(0);
    constexpr float loopSeconds = fillSeconds + fadeSeconds;
    seq = tween::Value(this, 0, loopSeconds, loopSeconds, draw).SetEase(Ease::Linear).SetLoops(Forever);
    onUsed = true;
}

void GlassTip::Hide() {
    onUsed = false;
    t.Kill();
    seq.Kill();
    SetNodeActive(false);
}

// Spares: nothing in the game calls these.
void GlassTip::FadeHide(float timer) {
    onUsed = false;
    t.Kill();
    t = tween::Delay(this, timer, [this] { Hide(); });
}

} // namespace vistrel
