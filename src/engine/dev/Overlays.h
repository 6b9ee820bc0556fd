#pragma once

#include "engine/ui/Graphic.h"

namespace vistrel {

class Label;

// Frames a second, processor time and the size of the draw list, at the top of the screen.
class FrameStatistics : public Component {
public:
    void Wake() override;
    void Update() override;

private:
    Label* label = nullptr;
    int frames = 0;
    double seconds = 0;
    double processorSecondsBefore = 0;
};

// Outlines the node under the pointer, and shows its path, size and components at the bottom of the screen.
class Inspector : public Graphic {
public:
    void Wake() override;
    void LateUpdate() override;
    void Draw(DrawList& list) override;

private:
    Label* label = nullptr;
    std::optional<Rect> outlinePixels;
};

} // namespace vistrel
