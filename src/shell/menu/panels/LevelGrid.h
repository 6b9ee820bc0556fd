#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

namespace vistrel {

class Graphic;
class GridLayout;
class ScrollView;

// A scrolling grid of cards with as many columns as suit the screen, and its two buttons: back to the top, and back
// down to the player's level. The template part is "Menu/LevelGrid".
class LevelGrid : public Component {
public:
    Action onBottomButton;

    // The parent of the cards.
    Node& Cells() const;
    // After cards have come or gone.
    void RecalculateContentLength();
    // Brings that card to the middle, as far as the list allows, and then perhaps offers the way back to the top.
    void MoveTo(const Node& card, bool offerTop);
    void MoveToTop();
    // Hides both buttons, and stops the list where it is.
    void InitMoveBtn();

    void Wake() override;
    void Update() override;

private:
    void ScrollTo(float y, Node* thenShow);

    ScrollView* scrollRect = nullptr;
    GridLayout* layout = nullptr;
    Graphic* m_Edge = nullptr; // the shadow on the cards that have slid under the title
    Node* m_TopBtn = nullptr;
    Node* m_BottomBtn = nullptr;
    Tween scroll;
    float fittedWidth = 0;
};

} // namespace vistrel
