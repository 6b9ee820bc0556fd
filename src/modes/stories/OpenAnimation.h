#pragma once

#include "engine/motion/Routine.h"
#include "engine/scene/Component.h"

namespace vistrel {
class CanvasGroup;
class Image;
class Label;
} // namespace vistrel

namespace vistrel::stories {

// The curtain behind which a story is loaded. It takes all taps until it is open.
class OpenAnimation : public Component {
public:
    static constexpr float drawSeconds = 0.6f; // to close it

    Routine Close();
    // On the closed curtain, while there is still something to wait for.
    void Announce(std::string text);
    Routine ShowTitle(std::string title);
    Routine Open();

    void Wake() override;

private:
    // The halves, from 0, out of sight, to 1, shut.
    void Draw(float shut);

    Image* background = nullptr;
    Node* left = nullptr;
    Node* right = nullptr;
    std::vector<Node*> tapes; // across the scene, until it is open
    CanvasGroup* titleGroup = nullptr;
    Label* titleText = nullptr;
};

} // namespace vistrel::stories
