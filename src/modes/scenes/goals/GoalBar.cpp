#include "modes/scenes/goals/GoalBar.h"

#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "modes/scenes/engine/ClipScene.h"

namespace vistrel::scenes {

void GoalBar::Clear() {
    entriesByID.clear();
    for (Entry* entry : std::exchange(showingItems, {}))
        entry->GetNode().DestroyNow();
    Rewind();
}

GoalBar::Entry& GoalBar::Add(const ZuTrigger& goal) {
    const std::string& clipName = goal.clipName;
    const auto twin = std::ranges::find(showingItems, clipName, &Entry::assetName);
    Entry* entry = twin == showingItems.end() ? nullptr : *twin;
    if (!entry) {
        Node& node = Templates::I().Instantiate("UIPrefab/ShowingItem_Decode", Row());
        entry = showingItems.emplace_back(&node.GetOrAdd<Entry>());
        entry->LoadGoal(goal, goal.Scene().Art().FindSprite(clipName + "-d"));
        node.GetOrAdd<Button>().onClick.Add(this, [this, entry] { onEntryTapped.Emit(*entry); });
        Arrange();
    }
    entriesByID.try_emplace(goal.Id(), entry);
    return *entry;
}

void GoalBar::Sort(std::span<const std::string> tipsSort) {
    if (tipsSort.size() < 2)
        return;
    const auto rank = [&](const Entry* entry) { return std::ranges::find(tipsSort, entry->assetName); };
    std::ranges::stable_sort(showingItems, {}, rank);
    Arrange();
}

void GoalBar::Arrange() {
    for (int index = 0; Entry * entry : showingItems)
        entry->index = ++index;
    LayOut({showingItems.begin(), showingItems.end()});
}

GoalBar::Entry* GoalBar::GetShowingItemForID(int id) const {
    const auto found = entriesByID.find(id);
    return found == entriesByID.end() ? nullptr : found->second;
}

} // namespace vistrel::scenes
