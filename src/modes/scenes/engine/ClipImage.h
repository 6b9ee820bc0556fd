#pragma once

#include "engine/draw/Screen.h"
#include "engine/ui/Image.h"

namespace vistrel::scenes {

// A clip's picture. One whose sprite is missing still takes taps, but shows nothing.
class ClipImage : public Image {
public:
    bool cullsOffScreen = false;

    void Draw(DrawList& list) override {
        if (sprite && (!cullsOffScreen || IsOnScreen()))
            Image::Draw(list);
    }

    bool IsOnScreen() const {
        return GetNode().WorldBounds().Overlaps(Rect::Around({}, Screen::I().CanvasSize() * Screen::worldPerUnit));
    }
};

} // namespace vistrel::scenes
