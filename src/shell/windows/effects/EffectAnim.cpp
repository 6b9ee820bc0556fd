/*
 * Builds sprite effects from a fixed set of image nodes that tweens move, scale, fade and spin.
 * Init, or Wake for the snow, makes the pieces through MakePieces and must come before Show. Each
 * Show goes through Begin, brings pieces in with Reveal and starts their tweens. The burst, the
 * flight and the fountain set a timer that calls Hide, while the twinkle and the snow have no end
 * of their own.
 */
#include "shell/windows/effects/EffectAnim.h"

#include "engine/base/Random.h"
#include "engine/ui/Image.h"

namespace vistrel {
namespace {

constexpr float halfTurnSeconds = 0.4f;

constexpr float burstSeconds = 0.6f;

constexpr float trailDrift = 45;
constexpr float trailDriftSeconds = 0.5f;
constexpr float trailFadeSeconds = 0.5f;

constexpr float twinkleInterval = 0.15f;
constexpr float twinkleScale = 1.1f;

constexpr float leapInterval = 0.04f;
constexpr float leapSeconds = 0.8f;
constexpr float leapFadeSeconds = 0.25f;

constexpr int flakeCount = 40;
constexpr float flakeSpeed = 170; // of one at full size, in units a second
constexpr float flakeSway = 40;

float Alternating(size_t index) {
    return index % 2 == 0 ? 1.f : -1.f;
}

} // namespace

void EffectAnim::MakePieces(int type, int count) {
    // The list is emptied before the nodes go, so a second call replaces the old pieces and keeps
    // no pointers to them.
    for (Image* piece : std::exchange(pieces, {}))
        piece->GetNode().DestroyNow();
    // With three pictures, type 3 takes index 2, while 0 or 4 falls back to index 0. An empty list
    // makes `at` throw.
    const SpritePtr picture = pictures.at(type >= 1 && type <= std::ssize(pictures) ? type - 1 : 0);
    for (int i = 0; i < count; ++i) {
        Node& node = GetNode().AddChild("Piece");
        node.SetSize({pieceSize, pieceSize});
        node.MoveToBack();
        pieces.push_back(&node.Add<Image>());
        pieces.back()->sprite = picture;
    }
    Hide();
}

void EffectAnim::Hide(const Action& onHidden) {
    tween::KillAll(this);
    // These are all the children and not only the pieces, so the head and the picture of a flight
    // are stopped and hidden too.
    for (const auto& child : GetNode().Children()) {
        tween::KillAll(*child);
        child->SetActive(false);
    }
    SetNodeActive(false);
    GetNode().SetPosition({});
    busy = false;
    // This comes last because the action may call Show on this same effect, which must be free by
    // then.
    Invoke(onHidden);
}

void EffectAnim::Begin(Vec2 position) {
    // Hide resets both the flag and the position, so it has to run before they are set.
    if (busy)
        Hide();
    busy = true;
    GetNode().SetWorldPosition(position);
    SetNodeActive(true);
}

void EffectAnim::LayTrail(Vec2 goal, float seconds, const std::function<void(size_t index, Vec2 at)>& drop) {
    for (size_t i = 0; i < pieces.size(); ++i) {
        // With 20 pieces over 0.6 s, the first drops at 0.05 of the way after 0.03 s and the last
        // on the goal after 0.6 s. Without the cast, integer division would give 0 for all but the
        // last.
        const float share = static_cast<float>(i + 1) / pieces.size();
        tween::Delay(this, share * seconds, [drop, i, at = goal * share] { drop(i, at); });
    }
}

Node& EffectAnim::Reveal(Image& piece, Vec2 at, float scale) {
    Node& node = piece.GetNode();
    // A reused piece may still have an endless spin running and its alpha faded to 0.
    tween::KillAll(node);
    piece.SetAlpha(1);
    node.SetPosition(at);
    node.SetScale(scale);
    node.SetActive(true);
    return node;
}

void EffectAnim::Spin(Node& piece, size_t index) {
    // Each loop adds 180 degrees to the one before instead of starting over, so a full turn takes
    // 0.8 s.
    tween::Spin(piece, 180 * Alternating(index), halfTurnSeconds)
        .SetEase(Ease::Linear)
        .SetLoops(Forever, LoopType::Incremental);
}

void BoomAnim::Init(int type, int count, float radius) {
    burstRadius = radius;
    MakePieces(type, count);
}

void BoomAnim::Show(Vec2 position, Action onComplete) {
    Begin(position);
    // Each star gets a sector of its own, so that they never all fly one way.
    const float firstTurn = Random::Value();
    for (size_t i = 0; i < pieces.size(); ++i) {
        // With 7 stars a sector is about 51 degrees. A star uses only the first 0.6 of its own,
        // which leaves at least 20 degrees between neighbours.
        const float angle = 2 * Pi * (firstTurn + (i + Random::Range(0.f, 0.6f)) / pieces.size());
        Node& star = Reveal(*pieces[i], {}, Random::Range(0.6f, 1.1f));
        tween::Move(star, Vec2{std::cos(angle), std::sin(angle)} * burstRadius, burstSeconds)
            .SetEase(Ease::OutFlash)
            .SetUnscaled();
        tween::Fade(*pieces[i], 0, burstSeconds).SetEase(Ease::InFlash).SetUnscaled();
        Spin(star, i + 1);
    }
    // The action goes through Hide, so it runs once the effect is free again. A Hide from
    // elsewhere kills this timer and the action with it.
    tween::Delay(this, burstSeconds, [this, onComplete] { Hide(onComplete); });
}

void MoveAnim::Init(int type, int count) {
    m_Head = Child("Head");
    m_Picture = Child<Image>("Picture");
    MakePieces(type, count);
}

Node& MoveAnim::PrepareHead(SpritePtr picture, Vec2 pictureSize) {
    if (!picture) {
        Spin(*m_Head, 1);
        return *m_Head;
    }
    m_Picture->sprite = std::move(picture);
    Node& head = m_Picture->GetNode();
    head.SetSize(pictureSize);
    // An earlier flight may have left the scale as low as 0.3.
    head.SetScale(1);
    tween::Scale(head, 0.3f, flySeconds).SetEase(Ease::InExpo);
    return head;
}

void MoveAnim::Show(Vec2 start, Vec2 target, Action onArrival, Action onEnd, SpritePtr picture, Vec2 pictureSize) {
    Begin(start);
    // Begin has already moved the node to the start, so the goal is measured from there and the
    // trail can take plain shares of it.
    const Vec2 goal = GetNode().ToLocal(target);
    Node& head = PrepareHead(std::move(picture), pictureSize);
    head.SetPosition({});
    head.SetActive(true);
    tween::Move(head, goal, flySeconds).SetEase(Ease::Linear).OnComplete([&head, onArrival] {
        head.SetActive(false);
        Invoke(onArrival);
    });
    LayTrail(goal, flySeconds, [this](size_t index, Vec2 at) { DropStar(index, at); });
    // The last star drops at 0.6 s, drifts until 1.1 s and has faded at 1.6 s.
    tween::Delay(this, flySeconds + trailDriftSeconds + trailFadeSeconds, [this, onEnd] { Hide(onEnd); });
}

void MoveAnim::DropStar(size_t index, Vec2 at) {
    Node& star = Reveal(*pieces[index], at, Random::Range(0.75f, 1.1f));
    tween::Move(star, at + Vec2{trailDrift * Alternating(index), trailDrift}, trailDriftSeconds).SetUnscaled();
    tween::Fade(*pieces[index], 0, trailFadeSeconds).SetDelay(trailDriftSeconds).SetUnscaled();
    Spin(star, index);
}

void TwinkleAnim::Init(int type, int count, float radius) {
    twinkleRadius = radius;
    MakePieces(type, count);
}

void TwinkleAnim::Show(Vec2 position) {
    Begin(position);
    // Twinkle takes an index modulo the number of pieces, so it needs at least one.
    if (!pieces.empty())
        StartRoutine(Twinkle());
}

Routine TwinkleAnim::Twinkle() {
    // A star has gone just when its turn comes again.
    const float growSeconds = twinkleInterval * pieces.size() / 2;
    // With 8 stars, one grows for 0.6 s and shrinks for 0.6 s, which is the 1.2 s that a round of
    // 8 turns takes.
    for (size_t i = 0;; i = (i + 1) % pieces.size()) {
        Node& star = Reveal(*pieces[i], Random::InsideUnitCircle() * twinkleRadius, 0);
        tween::Scale(star, twinkleScale, growSeconds).SetLoops(2, LoopType::Yoyo);
        Spin(star, i);
        co_await Seconds{twinkleInterval};
    }
}

void FountainAnim::Init(int type, int count, float radius) {
    spread = radius;
    MakePieces(type, count);
}

void FountainAnim::Show(Vec2 position) {
    Begin(position);
    for (size_t i = 0; i < pieces.size(); ++i) {
        const float delay = i * leapInterval;
        const float height = spread * Random::Range(2.5f, 4.f);
        const Vec2 landing{spread * Alternating(i) * Random::Range(0.4f, 2.f), -spread / 2};
        Node& piece = Reveal(*pieces[i], {}, 0);
        // The term 4t(1 - t) is 0 at both ends and 1 halfway, so it adds the full height in the
        // middle of the leap. The ease is linear because this curve already slows and speeds the
        // piece.
        tween::Value(
            piece, 0, 1, leapSeconds,
            [&piece, height, landing](float t) { piece.SetPosition(landing * t + Vec2{0, height * 4 * t * (1 - t)}); })
            .SetEase(Ease::Linear)
            .SetDelay(delay);
        tween::Scale(piece, Random::Range(0.75f, 1.1f), leapFadeSeconds).SetDelay(delay);
        tween::Fade(*pieces[i], 0, leapFadeSeconds).SetDelay(delay + leapSeconds - leapFadeSeconds);
        Spin(piece, i);
    }
    // With 10 pieces, the last starts at 0.36 s and ends at 1.16 s, just before this at 1.2 s.
    tween::Delay(this, pieces.size() * leapInterval + leapSeconds, [this] { Hide(); });
}

void SnowAnim::Wake() {
    MakePieces(1, flakeCount);
}

void SnowAnim::Show() {
    Begin(GetNode().WorldPosition());
    const float halfHeight = GetNode().Size().y / 2;
    // The first fall starts at any height, so that the rectangle is filled at once. Later ones
    // start above the top edge.
    for (Image* flake : pieces)
        Fall(*flake, Random::Range(-halfHeight, halfHeight));
}

// Small flakes are far away, and so they are slow.
void SnowAnim::Fall(Image& flake, float fromY) {
    const Vec2 half = GetNode().Size() / 2;
    const float edge = half.y + flake.GetNode().Size().y;
    const float scale = Random::Range(0.35f, 1.f);
    Node& node = Reveal(flake, {Random::Range(-half.x, half.x), fromY}, scale);
    tween::MoveX(node, node.Position().x + flakeSway, Random::Range(1.2f, 2.4f))
        .SetEase(Ease::InOutSine)
        .SetLoops(Forever, LoopType::Yoyo);
    // With a half height of 300 and a flake 56 high, the edge is 356. At scale 0.5 a whole fall is
    // 712 units at 85 a second, about 8.4 s. Then the flake starts again with a new size and
    // column.
    tween::MoveY(node, -edge, (fromY + edge) / (flakeSpeed * scale))
        .SetEase(Ease::Linear)
        .OnComplete([this, &flake, edge] { Fall(flake, edge); });
}

} // namespace vistrel
