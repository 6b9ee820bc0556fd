#include "modes/challenge/timed/TimedLevels.h"

#include "core/config/ConfigurationManager.h"

namespace vistrel::challenge {
namespace {

// A save that has been read always holds the first level.
bool IsSaveRead() {
    return !ConfigurationManager::I().levelInfos_limitTime.infos.empty();
}

} // namespace

std::shared_ptr<LimitTimeLevelInfo> TimedLevel::Record() const {
    ConfigurationManager& saves = ConfigurationManager::I();
    if (auto record = saves.GetWebLevelInfo_LimitTimeForName(assetName))
        return record;
    return IsSaveRead() ? saves.AddWebLevelInfo_LimitTimeForName(std::string(assetName))
                        : std::make_shared<LimitTimeLevelInfo>();
}

void TimedLevel::WriteRecords() {
    if (IsSaveRead())
        ConfigurationManager::I().WriteLimitTimeInfo();
}

} // namespace vistrel::challenge
