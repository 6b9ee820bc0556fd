#include "modes/stories/Effects.h"

#include "engine/base/Random.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"

namespace vistrel::stories {

void RedDotEffect::OnEnable() {
    GetNode().SetScale(1);
    tween::Scale(GetNode(), 0.7f, 1).SetEase(Ease::Linear).SetLoops(Forever, LoopType::Yoyo);
}

void RedDotEffect::OnDisable() {
    tween::KillAll(GetNode());
}

} // namespace vistrel::stories

namespace vistrel::stories::effects {
namespace {

constexpr int boomStars = 7;
constexpr float boomRadius = 100;
constexpr float boomSeconds = 0.6f;
constexpr int trailStars = 20;
constexpr float flyTime = 0.6f;
constexpr float trailFadeSeconds = 0.5f;
constexpr float starSize = 56;

Image& AddStar(Node& layer, Vec2 place, int side, float leastScale = 0.6f) {
    Node& star = layer.AddChild("Star");
    star.SetSize({starSize, starSize});
    star.SetScale(Random::Range(leastScale, 1.1f));
    star.SetWorldPosition(place);
    tween::Spin(star, side * 180.f, 0.4f).SetEase(Ease::Linear).SetLoops(Forever, LoopType::Incremental);
    Image& image = star.Add<Image>();
    image.SetSprite("ui/star");
    return image;
}

Tween Scatter(Image& star, Vec2 way, float seconds) {
    Node& node = star.GetNode();
    tween::Fade(star, 0, seconds).SetEase(Ease::InQuad).OnComplete([&node] { node.Destroy(); });
    return tween::Move(node, node.Position() + way, seconds);
}

} // namespace

void PlayStarBoom(Node& layer, Vec2 place, Action onComplete) {
    for (int index = 0; index < boomStars; ++index)
        Scatter(AddStar(layer, place, index % 2 ? 1 : -1), Random::OnUnitCircle() * boomRadius, boomSeconds);
    if (onComplete)
        tween::Delay(layer, boomSeconds, std::move(onComplete));
}

void PlayStarMove(Node& layer, SpritePtr picture, Vec2 size, Vec2 from, Vec2 to, Action onArrival) {
    Node& item = layer.AddChild("Flight");
    item.SetSize(size);
    item.SetWorldPosition(from);
    if (picture)
        item.Add<Image>().sprite = std::move(picture);
    tween::Scale(item, 0.3f, flyTime).SetEase(Ease::InExpo);
    tween::MoveWorld(item, to, flyTime).SetEase(Ease::Linear).OnComplete([&item, onArrival = std::move(onArrival)] {
        item.Destroy();
        Invoke(onArrival);
    });

    Node& trail = layer.AddChild("Trail");
    constexpr float gap = flyTime / trailStars;
    for (int index = 0; index < trailStars; ++index)
        tween::Delay(item, index * gap, [&item, &trail, side = index % 2 ? -1 : 1] {
            Scatter(AddStar(trail, item.WorldPosition(), side, 0.75f), {45.f * side, 45}, trailFadeSeconds)
                .SetEase(Ease::Linear);
        });
    // All that is left of it goes when the star in the middle has faded.
    tween::Delay(trail, (trailStars / 2 + 1) * gap + trailFadeSeconds, [&trail] { trail.Destroy(); });
}

void Twinkle(Node& layer, float radius) {
    const auto spawn = [&layer, radius] {
        Node& star = AddStar(layer, layer.ToWorld(Random::InsideUnitCircle() * radius), 1).GetNode();
        star.SetScale(0);
        tween::Scale(star, 1.1f, 0.7f).SetLoops(2, LoopType::Yoyo).OnComplete([&star] { star.Destroy(); });
    };
    tween::Sequence(layer).Wait(0.15f).Call(spawn).SetLoops(Forever);
}

} // namespace vistrel::stories::effects
