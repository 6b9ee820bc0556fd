#pragma once

#include "engine/motion/Routine.h"
#include "engine/scene/Component.h"

#include <array>

namespace vistrel {

class CanvasGroup;
class Image;
class Label;

// The curtain behind which a case or a story is set up. It takes all taps until it is open.
class OpenAnimation : public Component {
public:
    static constexpr float closeSeconds = 0.6f;

    void Close();
    // On the closing or closed curtain, in place of the last one.
    void ShowTitle(std::string title);
    // Takes 1.8 seconds.
    Routine Open();

    void Wake() override;

private:
    // Each with the x at which it is out of sight. Shut, they are at 0.
    std::array<std::pair<Node*, float>, 2> Halves() const;

    Image* background = nullptr;
    Node* left = nullptr;
    Node* right = nullptr;
    std::vector<Node*> tapes;
    CanvasGroup* titleGroup = nullptr;
    Label* titleText = nullptr;
};

} // namespace vistrel
