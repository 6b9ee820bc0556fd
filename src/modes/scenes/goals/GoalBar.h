#pragma once

#include "engine/base/Signal.h"
#include "modes/level/views/EntryBar.h"
#include "modes/scenes/goals/ShowingItem_Decode.h"

#include <map>

namespace vistrel::scenes {

// The goals of a scene, below it. Goals with the same clip name share an entry, which either of them completes.
class GoalBar : public EntryBar {
public:
    using Entry = ShowingItem_Decode;

    Signal<Entry&> onEntryTapped;

    void Clear();
    Entry& Add(const ZuTrigger& goal);
    // Those that are named come first, in that order. A list of one name changes nothing.
    void Sort(std::span<const std::string> tipsSort);

    // In the order of the bar.
    const std::vector<Entry*>& Entries() const { return showingItems; }
    // Null when no goal has that id.
    Entry* GetShowingItemForID(int id) const;

private:
    void Arrange();

    std::vector<Entry*> showingItems;
    std::map<int, Entry*> entriesByID;
};

} // namespace vistrel::scenes
