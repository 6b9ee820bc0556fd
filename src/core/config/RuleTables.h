#pragma once

#include "core/config/LevelRecords.h"
#include "core/config/RuleRecords.h"

#include <optional>

namespace vistrel {

// Star thresholds, player levels and built-in prices.
class RuleTables {
public:
    // That of the ConfigurationManager.
    static RuleTables& I();

    void ReadPassLevelConfig();
    // A level without a condition of its own gets the last one of its mode. Null when the mode has none.
    const PassLevelCondition* GetPasscfgForID(ModeNumber mode, std::string_view assetName) const;
    // The first player level that those stars do not complete, else the last. Null when there are none.
    const LevelBonusCfg* GetLevelBonusCfg(int stars) const;

    std::optional<PassLevelConfig> passLevelConfig;
    std::vector<DialClipConfig> dialConfig;
    std::vector<LevelBonusCfg> levelBonusCfg;
    std::vector<LocalPriceConfig> localPriceConfig;

protected:
    void ReadRuleTables();
};

} // namespace vistrel
