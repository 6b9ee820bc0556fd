#pragma once

#include "engine/motion/Routine.h"
#include "engine/scene/Node.h"

namespace vistrel::cases {

// The curtain behind which a case is set up. It takes all taps while it is in use.
class OpenAnimation : public Component {
public:
    // `closeAll` runs when it is shut, after 1.1 seconds; it has settled a second later.
    Routine Close(std::string title, Action closeAll);
    // Takes 1.8 seconds.
    Routine Open();
    bool IsInUse() const { return open_root->IsActiveSelf(); }

    void Wake() override;

private:
    // Where a half stands; `side` is -1 for the left one and 1 for the right.
    float HalfX(float side, bool isShut) const;

    Node* open_root = nullptr;
    Node* bg_node = nullptr;
    Node* title_node = nullptr;
    Node* bar_node = nullptr;
    std::vector<std::pair<Node*, float>> halves; // each with its side
    std::vector<Vec2> barPos;
};

} // namespace vistrel::cases
