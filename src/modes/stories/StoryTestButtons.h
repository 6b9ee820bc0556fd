#pragma once

#include "engine/scene/Node.h"

namespace vistrel::stories {

class DetectiveGameWindow;

// With the setting "developer.tools": starts the story over, and tints all that takes taps.
class StoryTestButtons : public Component {
public:
    explicit StoryTestButtons(DetectiveGameWindow& window) : window(window) {}

    void Wake() override;

private:
    void ToggleOperateAreas();
    void AddArea(Node& parent, Color color, Insets insets = {});

    DetectiveGameWindow& window;
    std::vector<Ref<Node>> areas; // they go with their scene
};

} // namespace vistrel::stories
