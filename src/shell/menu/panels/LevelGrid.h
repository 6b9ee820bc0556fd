#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

class Graphic;
class Node;
class ScrollView;

// A scrolling grid of cards with as many columns as suit the screen, and larger cards where all have room in one row.
// One of two buttons leads back to the top, or from there down to the player's level. Only the cards in view exist;
// those that scroll out are reused. The template part is "Menu/LevelGrid".
class LevelGrid : public Component {
public:
    // One place in the grid: a recycled card, or a node of the list's own.
    struct Cell {
        std::string name;                // of the card's node, by which scripts and MoveTo find it
        std::string pattern;             // the card's template
        std::function<void(Node&)> bind; // fills the card each time that it comes into view
        Ref<Node> node;                  // a child of Cells(), in place of pattern and bind
        // None for a card like the others. Cells with a size of their own stand side by side where there is room, and
        // those without a width share all of the row.
        Vec2 size;

        static Cell Of(Node& node, Vec2 size = {}) { return {.name = node.name, .node = node, .size = size}; }
    };

    bool recycles = true;  // else every card exists
    float maxVelocity = 0; // units a second; 0 for no limit
    Action onBottomButton;

    // The parent of the cards.
    Node& Cells() const { return *content; }
    // Lays the grid out anew and fills the cards in view.
    void SetCells(std::vector<Cell> newCells);
    // Also destroys the cards.
    void Clear();

    // Brings that cell to the middle, as far as the list allows, and then perhaps offers the way back to the top.
    // The action also runs when there is no such cell.
    void MoveTo(std::string_view name, bool offerTop, Action onComplete = {});
    void MoveToTop();
    void OfferTop() { m_TopBtn->SetActive(true); }
    // Hides both buttons, and stops the list where it is.
    void InitMoveBtn();
    void AllowScrolling(bool allow);

    void Wake() override;
    void Update() override;

    template <class F> friend void Describe(F& f, LevelGrid& r) {
        f("recycles", r.recycles);
        f("maxVelocity", r.maxVelocity);
    }

private:
    struct Slot {
        Cell cell;
        Rect place; // from the middle of the content's top edge
        Node* card = nullptr;
    };

    struct Row {
        int count;
        Vec2 cardSize;
        float left;
    };

    void Refit();
    // Where that card stands in the middle, as far as the list allows.
    float PositionShowing(const Slot& slot) const;
    void RecalculateContentLength();
    Row RowFrom(size_t first) const;
    void RefreshLevelItems();
    Node& TakeCard(const std::string& pattern);
    void ReleaseCard(Slot& slot);
    void ScrollTo(float y, Node* thenShow, Action onComplete);

    ScrollView* scrollRect = nullptr;
    Node* content = nullptr;
    Graphic* m_Edge = nullptr; // the shadow on the cards that have slid under the title
    Node* m_TopBtn = nullptr;
    Node* m_BottomBtn = nullptr;
    std::vector<Slot> slots;
    std::map<std::string, std::vector<Node*>> spareCards; // by pattern
    Tween scroll;
    size_t aimedSlot = 0; // where it ends; none for the top
    Vec2 fittedSize;
    // What a change of size leaves where it is: that card, or none at the top.
    size_t heldSlot = 0;
    std::optional<float> heldOffset; // from the view's middle; none for a card to which the list has moved by itself
    float heldY = NAN;               // where the list is, unless somebody has scrolled since
};

} // namespace vistrel
