#pragma once

#include "core/config/Progress.h"

namespace vistrel {

// The levels of a mode that has one list of them: its table, the player's progress, and the rule by which they open.
class ListedLevels {
public:
    // The path of the table, and the names of the save and of its record.
    ListedLevels(std::string table, std::string save, std::string recordName);

    // Reads the table again, and brings the save in line with it.
    void Read();
    void UnlockNextLevel(bool autoSave);

    std::vector<NormalLevelConfig> levels;
    Progress<DecodeLevelInfo> progress;

private:
    const std::string table;
};

} // namespace vistrel
