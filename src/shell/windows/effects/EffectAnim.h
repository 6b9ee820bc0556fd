#pragma once

#include "engine/draw/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

namespace vistrel {

class Image;

// The base of the effects: a handful of small pictures that are made once and moved by tweens. Its template is
// "EffectAnim/" + the class's name. Positions are in world units.
class EffectAnim : public Component {
public:
    // Whether it is free.
    bool CanShow() const { return !busy; }
    // Stops and resets everything, makes it free, and runs the action. Those given to Show are dropped.
    void Hide(const Action& onHidden = {});

    template <class F> friend void Describe(F& f, EffectAnim& r) {
        f("pictures", r.pictures);
        f("pieceSize", r.pieceSize);
    }

protected:
    // `type` picks the picture, from 1.
    void MakePieces(int type, int count);
    // Makes it busy and visible, with all pieces hidden.
    void Begin(Vec2 position);
    // Calls `drop` for each piece in turn, with its place on the straight way to the goal, over that time.
    void LayTrail(Vec2 goal, float seconds, const std::function<void(size_t index, Vec2 at)>& drop);
    // Shows a piece afresh, at a point of the effect's own node.
    static Node& Reveal(Image& piece, Vec2 at, float scale);
    // For ever; neighbours turn opposite ways.
    static void Spin(Node& piece, size_t index);

    std::vector<Image*> pieces;

private:
    std::vector<SpritePtr> pictures;
    float pieceSize = 56;
    bool busy = false;
};

// Stars that burst from a point.
class BoomAnim : public EffectAnim {
public:
    void Init(int type, int count, float radius);
    void Show(Vec2 position, Action onComplete = {});

private:
    float burstRadius = 0;
};

// A star, its child "Head", that flies in a straight line and leaves a trail. A picture in its place, the child
// "Picture", shrinks on the way.
class MoveAnim : public EffectAnim {
public:
    static constexpr float flySeconds = 0.6f;

    void Init(int type, int count);
    // `onEnd` runs when the trail has faded.
    void Show(Vec2 start, Vec2 target, Action onArrival = {}, Action onEnd = {}, SpritePtr picture = nullptr,
              Vec2 pictureSize = {});

private:
    Node& PrepareHead(SpritePtr picture, Vec2 pictureSize);
    void DropStar(size_t index, Vec2 at);

    Node* m_Head = nullptr;
    Image* m_Picture = nullptr;
};

// Stars that come and go round a point, until it is hidden.
class TwinkleAnim : public EffectAnim {
public:
    void Init(int type, int count, float radius);
    void Show(Vec2 position);

private:
    Routine Twinkle();

    float twinkleRadius = 0;
};

// Coins (type 1) or flowers (type 2) that leap from a point and fall, once.
class FountainAnim : public EffectAnim {
public:
    void Init(int type, int count, float radius);
    void Show(Vec2 position);

private:
    float spread = 0;
};

// Flakes that fall through its rectangle, until it is hidden.
class SnowAnim : public EffectAnim {
public:
    void Show();

    void Wake() override;

private:
    void Fall(Image& flake, float fromY);
};

} // namespace vistrel
