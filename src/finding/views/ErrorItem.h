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
    void Hide();
    void Shake();

    void Wake() override;

private:
    Image* img = nullptr;
    Tween t;
    Tween shaking;
};

} // namespace vistrel
