#include "modes/outcome/success/ResultStars.h"

#include "core/audio/AudioManager.h"
#include "engine/ui/Image.h"
#include "shell/windows/effects/EffectAnim.h"

namespace vistrel {
namespace {

constexpr float m_DoScaleTime = 0.2f;
constexpr float m_IntervalTime = 0.2f;
constexpr float m_effctstarDoScaleTime = 0.7f;
constexpr float shakeSeconds = 0.05f;
constexpr int sparkCount = 10;
constexpr float sparkRadius = 230;

void Land(Node& place, Node& panel) {
    place.Child("Glow")->SetActive(true);
    BoomAnim& sparks = *place.Child<BoomAnim>("Sparks");
    sparks.Init(1, sparkCount, sparkRadius);
    sparks.Show(place.WorldPosition());
    tween::Scale(panel, 0.98f, shakeSeconds).SetLoops(2, LoopType::Yoyo);
    AudioManager::I().PlaySound(AudioName::Stars[place.SiblingIndex()]);
}

} // namespace

Routine ResultStars::Play(int starCount, Node& panel) {
    for (int i = 0; i < starCount; ++i) {
        Drop(i, panel);
        co_await Seconds{m_DoScaleTime + m_IntervalTime};
    }
}

Vec2 ResultStars::PlaceOf(int index) const {
    return GetNode().ChildAt(index).WorldPosition();
}

void ResultStars::Drop(int index, Node& panel) {
    Node& place = GetNode().ChildAt(index);
    Image& star = *place.Child<Image>("Lit");
    star.SetNodeActive(true);
    star.SetAlpha(0);
    star.GetNode().SetScale(2);
    tween::Fade(star, 1, m_DoScaleTime);
    tween::Scale(star.GetNode(), 1, m_DoScaleTime).SetEase(Ease::InQuad).OnComplete([&place, &panel] {
        Land(place, panel);
    });

    Image& glow = *place.Child<Image>("Glow");
    glow.GetNode().SetScale(0.5f);
    tween::Scale(glow.GetNode(), 1.2f, m_effctstarDoScaleTime).SetEase(Ease::OutCubic);
    tween::Fade(glow, 0, m_effctstarDoScaleTime).SetEase(Ease::InQuart);
}

} // namespace vistrel
