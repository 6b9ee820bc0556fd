#include "core/config/ListedLevels.h"

#include "core/config/LevelStore.h"
#include "core/config/ReadTable.h"

namespace vistrel {

ListedLevels::ListedLevels(std::string table, std::string save, std::string recordName)
    : progress(std::move(save), std::move(recordName)), table(std::move(table)) {}

void ListedLevels::Read() {
    RereadTable(table, levels);
    if (!progress.ReadAndMerge(levels, sceneMerge, LevelStore::I().NewLevelsInfo))
        return;
    UnlockNextLevel(false);
    progress.Write();
}

void ListedLevels::UnlockNextLevel(bool autoSave) {
    progress.UnlockNextLevel(levels, sceneRule, autoSave);
}

} // namespace vistrel
