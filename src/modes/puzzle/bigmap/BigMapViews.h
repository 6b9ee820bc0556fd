#pragma once

// The small parts of the classic big map's window.

#include "engine/base/Signal.h"
#include "modes/level/views/EntryBar.h"
#include "modes/level/views/ShowingItem.h"

namespace vistrel {

namespace scenes {
class ZuTrigger;
}

class CanvasGroup;
class Label;

// One place on the map where a goal lies, for the magnifier and the scanner to point at.
class BigMapClip : public ItemBase {
public:
    explicit BigMapClip(scenes::ZuTrigger& trigger);

    scenes::ZuTrigger& trigger;
    const int id;
    const std::string goalName; // of its picture, which all places of the goal share
    const int area;

    // In an area that is still closed it is neither seen nor tapped.
    void Reveal(bool isOpen) const;
};

// A goal in the bar, with how many of it have been found in the open areas.
class BigMapShowItem : public ShowingItem {
public:
    Signal<> onTap;

    // It leaves the bar when nothing is left to find, and comes back when an area brings more.
    void SetNum(int cur, int max);
    const std::string& SpriteName() const { return GetNode().name; }

    void Wake() override;

private:
    Label* m_ProcessText = nullptr;
};

class BigMapGoalBar : public EntryBar {
public:
    Signal<BigMapShowItem&> onEntryTapped;

    // Unless the goal has one already.
    void AddEntry(const std::string& goalName, SpritePtr sprite);
    // Null when there is none.
    BigMapShowItem* EntryOf(std::string_view goalName) const;
    const std::vector<BigMapShowItem*>& Entries() const { return _showItemPairs; }
    // Closes the gaps that finished goals have left.
    void RefreshItemShowBar();
    void Clear();

private:
    std::vector<BigMapShowItem*> _showItemPairs;
};

// The clouds over an area that is still closed.
class BigMapCloudAnim : public Component {
public:
    void Show();
    void Hide();
    // The clouds drift apart and fade.
    void HideCloudAnim();

    void Wake() override;

private:
    CanvasGroup* m_Group = nullptr;
    Node* m_Birds = nullptr;
    std::vector<std::pair<Node*, Vec2>> m_Clouds; // with their places in the template
    Tween drift;
};

} // namespace vistrel
