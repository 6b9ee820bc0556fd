#include "modes/level/picture/TargetBar.h"

#include "engine/scene/Templates.h"
#include "modes/level/views/ShowingItem_FindObj.h"

namespace vistrel {

void TargetBar::Clear() {
    for (Entry* entry : Entries())
        entry->Hide();
    usedCount = 0;
    Rewind();
}

TargetBar::Entry& TargetBar::Add(int id, SpritePtr sprite, std::string_view name) {
    if (usedCount == showingItems.size()) {
        Entry& made = Templates::I().Instantiate("UIPrefab/ShowingItem_FindObj", Row()).GetOrAdd<Entry>();
        made.onTap.Add(this, [this, &made] { onEntryTapped.Emit(made); });
        showingItems.push_back(&made);
    }
    Entry& entry = *showingItems[usedCount++];
    entry.LoadSprite(id, std::move(sprite));
    if (!name.empty()) {
        entry.GetNode().name = name;
        entry.RefreshText();
    }
    LayOut({Entries().begin(), Entries().end()});
    return entry;
}

TargetBar::Entry* TargetBar::GetShowingItemForID(int id) const {
    const auto entries = Entries();
    const auto found = std::ranges::find(entries, id, &Entry::id);
    return found == entries.end() ? nullptr : *found;
}

void TargetBar::RefreshText() {
    for (Entry* entry : Entries())
        entry->RefreshText();
}

} // namespace vistrel
