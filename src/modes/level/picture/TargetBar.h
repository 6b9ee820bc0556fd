#pragma once

#include "engine/base/Signal.h"
#include "engine/draw/Sprite.h"
#include "modes/level/views/EntryBar.h"
#include "modes/level/views/ShowingItem_FindObj.h"

namespace vistrel {

// The things to find in a picture, each with its name.
class TargetBar : public EntryBar {
public:
    using Entry = ShowingItem_FindObj;

    // An open entry has been tapped.
    Signal<Entry&> onEntryTapped;

    void Clear();
    // Without a name, the thing is named after its sprite.
    Entry& Add(int id, SpritePtr sprite, std::string_view name = {});
    // Null when there is none.
    Entry* GetShowingItemForID(int id) const;
    void RefreshText();

private:
    std::span<Entry* const> Entries() const { return std::span(showingItems).first(usedCount); }

    std::vector<Entry*> showingItems; // a pool
    size_t usedCount = 0;
};

} // namespace vistrel
