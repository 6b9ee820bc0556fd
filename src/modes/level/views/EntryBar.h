#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace vistrel {

class CanvasGroup;
class ScrollView;
class ShowingItem;

// The things to find (a child "Parts/EntryRow"), in a row that scrolls sideways. Few entries stand in the middle. In a
// wide window, where the bar is a column, they stand in a grid, as large as two to four columns allow, and scroll
// downwards. It fades out on each side that cuts off an entry.
class EntryBar : public Component {
public:
    static constexpr float size = 192;
    static constexpr float spacing = 40;
    static constexpr float padding = 20;

    // The parent of the entries.
    Node& Row() const;
    // Whether any of the entry shows.
    bool IsInView(const ShowingItem& entry) const;
    int CompletedCount() const;
    void SetScrollable(bool scrollable);

    // Scrolls just far enough for all of the entry to show. The action always runs, unless the bar is cleared.
    void MoveShowingItemToCenter(const ShowingItem& entry, Action onComplete = {});
    // When all entries in view are found, moves on to an open one.
    void CheckShowingItemsOnCenter();
    // Where its icon is, or will be once the bar has come to rest.
    Vec2 LandingPoint(const ShowingItem& entry) const;

    void Wake() override;
    void Update() override;

protected:
    // Shows them in this order.
    void LayOut(std::vector<ShowingItem*> newEntries);
    // Back to the start, without entries.
    void Rewind();

private:
    void ShowEdges();
    void Refit();
    void Arrange();
    void ArrangeInRow();
    void ArrangeInGrid();
    Vec2 RestingPosition() const;
    // In the view, once the bar has come to rest.
    Vec2 PlaceOf(const ShowingItem& entry) const;
    // Where in the view the middle of an entry can be with all of its cell to be seen.
    Rect Room() const;
    // How far the bar has to move for the entry to be in view.
    Vec2 WayIntoView(const ShowingItem& entry) const;
    Vec2 WayToFront(const ShowingItem& entry) const;
    bool IsAllInView(const ShowingItem* entry) const { return WayIntoView(*entry).Length() < 1; }
    Vec2 Reachable(Vec2 position) const;

    ScrollView* m_Scroll = nullptr;
    CanvasGroup* m_MoreBefore = nullptr;
    CanvasGroup* m_MoreAfter = nullptr;
    std::vector<ShowingItem*> entries;
    Vec2 fittedSize;
    Vec2 cell; // before it is scaled
    Tween scrolling;
    Vec2 destination;
    size_t front = 0;  // the first entry that is all in view, as of the last scrolling
    Vec2 keptPosition; // where that has left the bar
};

} // namespace vistrel
