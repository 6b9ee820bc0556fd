#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace vistrel {

class Image;

// The mark of a miss. While its ring runs down nothing can be found, so that wild tapping does not pay.
class ErrorItem : public Component {
public:
    static constexpr float coldTime = 1;

    bool Activate() const { return t.IsActive(); }
    // With `nofill` the ring stays whole.
    void Show(Vec2 screenPixel, bool nofill = false);
    // On the target, as a child of the parent.
    void Show(const Node& target, Node& parent, bool nofill = false);
    void Hide();
    void Shake();

    void Wake() override;

private:
    void ShowAt(Vec2 world, bool nofill);

    Image* img = nullptr;
    Tween t;
    Tween shaking;
};

} // namespace vistrel
