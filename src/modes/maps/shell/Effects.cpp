#include "modes/maps/shell/Effects.h"

#include "engine/base/Random.h"
#include "engine/ui/Image.h"

namespace vistrel::maps {
namespace {

constexpr float drift = 45;
constexpr float fadeSeconds = 0.5f;

} // namespace

void StarMoveAnim::Init(int type, int itemNum) {
    if (itemNum > std::ssize(pieces))
        MakePieces(type, itemNum);
    else
        Hide();
}

void StarMoveAnim::Show(Vec2 startPos, Vec2 targetPos, Action onArrival, Action onHidden) {
    Begin(startPos);
    const Vec2 goal = GetNode().ToLocal(targetPos);
    LayTrail(goal, flyTime, [this](size_t index, Vec2 at) { DropStar(index, at); });
    tween::Delay(this, flyTime, [onArrival] { Invoke(onArrival); });
    tween::Delay(this, flyTime + fadeSeconds, [this, onHidden] { Hide(onHidden); });
}

void StarMoveAnim::DropStar(size_t index, Vec2 at) {
    Node& star = Reveal(*pieces[index], at, Random::Range(0.75f, 1.1f));
    tween::Move(star, at + Vec2{index % 2 == 0 ? drift : -drift, drift}, fadeSeconds).SetEase(Ease::Linear);
    tween::Fade(*pieces[index], 0, fadeSeconds).SetEase(Ease::InFlash);
    Spin(star, index + 1);
}

} // namespace vistrel::maps
