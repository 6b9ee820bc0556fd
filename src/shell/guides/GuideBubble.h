#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

class Label;

// A guide's speech bubble. It takes the size of its text, and stays on the screen.
class GuideBubble : public Component {
public:
    // How far up it may reach above its subject: 0 is the middle of its parent, and 1 the top.
    float ceiling = 0.5f;

    // It points at the subject from `gap` units above or below its middle. Without one it stands in the upper part of
    // the screen.
    void Show(std::string text, Node* subject = nullptr, float gap = 0);
    void Hide() const { SetNodeActive(false); }

    void Wake() override;
    void LateUpdate() override;

private:
    Label* m_Text = nullptr;
    Node* m_PointerUp = nullptr;
    Node* m_PointerDown = nullptr;
    Ref<Node> pointedAt;
    float distance = 0;
};

} // namespace vistrel
