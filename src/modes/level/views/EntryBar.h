#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace vistrel {

class CanvasGroup;
class ScrollView;
class ShowingItem;

// A row of things to find (a child "Parts/EntryRow"). It scrolls sideways, and fades out on each side that has more.
// Few entries stand in the middle.
class EntryBar : public Component {
public:
    static constexpr float size = 192;
    static constexpr float spacing = 40;
    static constexpr float padding = 20;

    // The parent of the entries.
    Node& Row() const;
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
    // Puts them in a row, in this order.
    void LayOut(std::vector<ShowingItem*> newEntries);
    // Back to the start, without entries.
    void Rewind();

private:
    void FitViewport();
    float RestingX() const;
    // How far the bar has to move for the entry to be in view.
    float WayIntoView(const ShowingItem& entry) const;
    float Reachable(float x) const;
    void ScrollBy(float units, float seconds);

    ScrollView* m_Scroll = nullptr;
    CanvasGroup* m_MoreLeft = nullptr;
    CanvasGroup* m_MoreRight = nullptr;
    std::vector<ShowingItem*> entries;
    Tween scrolling;
    float destinationX = 0;
};

} // namespace vistrel
