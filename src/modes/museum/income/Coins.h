#pragma once

// The coins that lie on a floor, and those that fly to the counter.

#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"

namespace vistrel::museum {

enum class CollectKind { Finger = 0, Staff = 2 };

// Takes its coin when a finger comes down on it or sweeps over it.
class CoinButton : public Button, public EnterHandler {
public:
    std::function<void(CollectKind)> SelectAction;

    // Only the first call counts.
    void Collect(CollectKind kind);
    void OnEnter(const PointerEvent& event) override;
};

// It can be taken once it has come to rest, and then bobs. Places are those of its parent.
class Visitor_Coin : public Component {
public:
    // Its layer may be hidden, so it does not wait to wake.
    CoinButton& Btn() const { return *Child<CoinButton>("CoinSelectBtn"); }

    // Each of these four begins a coin's life.
    void SetPos(Vec2 position);
    void Show(Vec2 start, Vec2 target);
    // Half way it changes over to `finalContainer`, which must lie where its parent does.
    void Show(std::vector<Vec2> path, Node& finalContainer);
    void CoinTutorial(Vec2 origin, Vec2 target);
    void Stop();

private:
    void Begin(Vec2 start);
    void Land();
    void Rest(float delay = 0);

    Tween tweener;
};

class Coin_Particle : public Component {
public:
    // From a point of the world to its parent's pivot.
    void Play(Vec2 start, Action onLanded);
};

} // namespace vistrel::museum
