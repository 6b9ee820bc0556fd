#pragma once

#include "engine/base/Signal.h"
#include "engine/draw/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace vistrel {

class CanvasGroup;
class ScrollView;
class ShowingItem_FindObj;

// The row of things to find, below the picture. It scrolls sideways, and fades out on each side that has more.
class TargetBar : public Component {
public:
    using Entry = ShowingItem_FindObj;

    static constexpr float size = 192;
    static constexpr float spacing = 40;
    static constexpr float padding = 20;

    // An open entry has been tapped.
    Signal<Entry&> onEntryTapped;

    void Clear();
    // Without a name, the thing is named after its sprite.
    Entry& Add(int id, SpritePtr sprite, std::string_view name = {});
    // Null when there is none.
    Entry* GetShowingItemForID(int id) const;
    int CompletedCount() const;

    // Scrolls just far enough for all of the entry to show. The action always runs, unless the bar is cleared.
    void MoveShowingItemToCenter(const Entry& entry, Action onComplete = {});
    // When all entries in view are found, moves on to an open one.
    void CheckShowingItemsOnCenter();
    // Where its icon is, or will be once the bar has come to rest.
    Vec2 LandingPoint(const Entry& entry) const;
    void RefreshText();

    void Wake() override;
    void Update() override;

private:
    std::span<Entry* const> Entries() const { return std::span(showingItems).first(usedCount); }
    float RestingX() const;
    // How far the bar has to move for the entry to be in view.
    float WayIntoView(const Entry& entry) const;
    float Reachable(float x) const;
    void ScrollBy(float units, float seconds);

    ScrollView* m_Scroll = nullptr;
    CanvasGroup* m_MoreLeft = nullptr;
    CanvasGroup* m_MoreRight = nullptr;
    std::vector<Entry*> showingItems; // a pool
    size_t usedCount = 0;
    Tween scrolling;
    float destinationX = 0;
};

} // namespace vistrel
