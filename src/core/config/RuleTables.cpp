#include "core/config/RuleTables.h"

#include "core/base/Debuger.h"
#include "core/base/StringExtension.h"
#include "core/config/ReadTable.h"

namespace vistrel {
namespace {

const std::vector<ModePassLevels>* GroupsOf(const PassLevelConfig& config, ModeNumber mode) {
    switch (mode) {
    case ModeNumber::FindHide:
        return &config.findHide;
    case ModeNumber::FindObj:
        return &config.findObj;
    case ModeNumber::Decode:
        return &config.decode;
    case ModeNumber::Different:
        return &config.different;
    default:
        return nullptr;
    }
}

} // namespace

void RuleTables::ReadRuleTables() {
    ReadPassLevelConfig();
    dialConfig = ReadResourcesCfg<std::vector<DialClipConfig>>("DialConfig");
    levelBonusCfg = ReadResourcesCfg<std::vector<LevelBonusCfg>>("LevelBonusConfig");
    localPriceConfig = ReadResourcesCfg<std::vector<LocalPriceConfig>>("PriceConfig");
}

void RuleTables::ReadPassLevelConfig() {
    RereadTable("Configs/PassLevelConfig", passLevelConfig);
}

const PassLevelCondition* RuleTables::GetPasscfgForID(ModeNumber mode, std::string_view assetName) const {
    if (!passLevelConfig) {
        Debuger::LogWarning("没有找到过关条件文件: Configs/PassLevelConfig");
        return nullptr;
    }
    const std::vector<ModePassLevels>* groups = GroupsOf(*passLevelConfig, mode);
    if (!groups) {
        Debuger::LogWarning("没有找到过关条件文件:", mode);
        return nullptr;
    }
    for (const ModePassLevels& group : *groups)
        for (const PassLevelCondition& condition : group.levels)
            if (StringExtension::EqualsFirst(condition.levelID, assetName))
                return &condition;
    return groups->empty() || groups->back().levels.empty() ? nullptr : &groups->back().levels.back();
}

const LevelBonusCfg* RuleTables::GetLevelBonusCfg(int stars) const {
    for (const LevelBonusCfg& level : levelBonusCfg)
        if (stars < level.maxCount || &level == &levelBonusCfg.back())
            return &level;
    return nullptr;
}

} // namespace vistrel
