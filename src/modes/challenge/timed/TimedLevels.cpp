#include "modes/challenge/timed/TimedLevels.h"

#include "core/config/LevelStore.h"

namespace vistrel::challenge {
namespace {

// A save that has been read always holds the first level.
bool IsSaveRead() {
    return !LevelStore::I().levelInfos_limitTime.infos.empty();
}

} // namespace

std::shared_ptr<LimitTimeLevelInfo> TimedLevel::Record() const {
    LevelStore& store = LevelStore::I();
    if (auto record = store.GetWebLevelInfo_LimitTimeForName(assetName))
        return record;
    return IsSaveRead() ? store.AddWebLevelInfo_LimitTimeForName(std::string(assetName))
                        : std::make_shared<LimitTimeLevelInfo>();
}

std::string TimedLevel::Label() const {
    return Concat("LimitTime-", assetName);
}

void TimedLevel::WriteRecords() {
    if (IsSaveRead())
        LevelStore::I().WriteLimitTimeInfo();
}

} // namespace vistrel::challenge
