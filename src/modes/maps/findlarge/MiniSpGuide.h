#pragma once

#include "engine/skeleton/Skeleton.h"

namespace vistrel::maps {

// The hand and the marks of a hint in a mini-map, or at its entrance. Places are in the space of its node.
class MiniSpGuide : public Component {
public:
    static MiniSpGuide& Create(Node& parent);

    // Both run `call` when the hand has shown its movement once. A hold looks like a tap.
    void ShowTap(Vec2 place, Action call);
    void ShowDrag(Vec2 start, Vec2 end, Action call);
    // The green mark alone.
    void ShowTarget(Vec2 place);
    // The hand alone, tapping for ever.
    void ShowHand();
    void Hide();

    void Wake() override;

private:
    void PlaceHand(Vec2 place, int times);

    Skeleton* SpHand = nullptr;
    Node* Tip_Green = nullptr;
    Node* Tip_White1 = nullptr;
    Node* Tip_White2 = nullptr;
};

} // namespace vistrel::maps
