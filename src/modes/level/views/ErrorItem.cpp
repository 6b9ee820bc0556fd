#include "modes/level/views/ErrorItem.h"

#include "engine/draw/Screen.h"
#include "engine/ui/Image.h"

namespace vistrel {
namespace {

constexpr float popFromScale = 0.4f;
constexpr float popSeconds = 0.22f;
constexpr float vanishSeconds = 0.12f;
constexpr float shakeSeconds = 0.3f;
constexpr tween::ShakeStyle shakeStyle{.strength = 2, .vibrato = 50, .randomness = 90, .fadeOut = false};

} // namespace

void ErrorItem::Wake() {
    img = Child<Image>("img");
    Hide();
}

void ErrorItem::Show(Vec2 screenPixel, bool nofill) {
    ShowAt(Screen::I().ToWorld(screenPixel), nofill);
}

void ErrorItem::Show(const Node& target, Node& parent, bool nofill) {
    GetNode().SetParent(parent);
    ShowAt(target.ToWorld(target.LocalRect().Center()), nofill);
}

void ErrorItem::ShowAt(Vec2 world, bool nofill) {
    Hide();
    Node& node = GetNode();
    node.SetActive(true);
    node.SetWorldPosition(world);
    node.SetScale(popFromScale);
    img->fillAmount = 1;
    t = tween::Sequence(this)
            .Append(tween::Fill(*img, nofill ? 1 : 0, coldTime).SetEase(Ease::Linear))
            .Join(tween::Scale(node, 1, popSeconds).SetEase(Ease::OutBack))
            .Insert(coldTime - vanishSeconds, tween::Scale(node, 0, vanishSeconds).SetEase(Ease::InQuad))
            .OnComplete([this] { Hide(); });
}

void ErrorItem::Hide() {
    t.Kill();
    shaking.Kill();
    SetNodeActive(false);
}

void ErrorItem::Shake() {
    shaking.Complete();
    shaking = tween::Shake(GetNode(), shakeSeconds, shakeStyle);
}

} // namespace vistrel
