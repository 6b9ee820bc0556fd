#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

#include <array>

namespace vistrel {

class Image;

// A level's progress bar with its three star marks, as in "Parts/ProcessOverlay".
class ProcessOverlay : public Component {
public:
    static constexpr int markCount = 3;

    // A star is won when no more than its `remain` targets are left. Shows that nothing is found.
    void Init(int needed, int remain1, int remain2, int remain3);
    void RefreshShowing(int found);

    // Counted from 0: where a flying star may land.
    Node& Mark(int index) const { return *marks.at(index).m_Node; }
    int LitMarks() const;

    void Wake() override;

private:
    struct StarMark {
        Node* m_Node = nullptr;
        Node* m_Lit = nullptr;
        int finds = 0;
    };

    Image* m_Fill = nullptr;
    std::array<StarMark, markCount> marks;
    int neededFinds = 0;
    Tween filling;
};

} // namespace vistrel
