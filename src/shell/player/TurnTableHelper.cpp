#include "shell/player/TurnTableHelper.h"

#include "core/base/Counts.h"
#include "core/base/StoredRecord.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "shell/player/PlayerDataHelper.h"

namespace vistrel {
namespace {

int64_t SecondsLeft() {
    return PersistentDate::LoadTimestamp(KeyValueUtils::TURN_TABLE_END_DAY) - TimeUtility::TickCount();
}

} // namespace

bool TurnTableHelper::TurnTableEventVaild() {
    return SecondsLeft() > 0;
}

bool TurnTableHelper::TryStartEvent(const TurnTableInfo& offer) {
    const std::optional<TurnTableInfo> last = GetConfig();
    // One that seems to last longer than it can began under a clock that stood ahead.
    const bool isRunning =
        last && TurnTableEventVaild() && SecondsLeft() <= int64_t{last->eventTime} * DateTime::secondsPerDay;
    // The version follows the host's clock, which may have stood ahead too.
    const bool isNew = !last || (!isRunning && offer.reStart && offer.version != last->version);
    const bool qualifies = PlayerDataHelper::DaysSinceFirstGameDay() >= offer.inGameDay &&
                           PlayerDataHelper::GetVideoTotalCount() >= offer.ADCount;
    if (!offer.vaild || !isNew || !qualifies)
        return false;

    SaveRecord(KeyValueUtils::TURN_TABLE_CONFIG, offer);
    PersistentDate::SaveDatetime(KeyValueUtils::TURN_TABLE_START_DAY);
    PersistentDate::SaveTimestamp(KeyValueUtils::TURN_TABLE_END_DAY,
                                  TimeUtility::TickCount() + int64_t{offer.eventTime} * DateTime::secondsPerDay);
    KeyValueUtils::SetInt(KeyValueUtils::TURN_TABLE_TURN_COUNT, 0);
    return true;
}

std::optional<TurnTableInfo> TurnTableHelper::GetConfig() {
    return LoadRecord<TurnTableInfo>(KeyValueUtils::TURN_TABLE_CONFIG);
}

int TurnTableHelper::GetRemainTime() {
    return std::max(0, static_cast<int>(std::ceil(1.0 * SecondsLeft() / DateTime::secondsPerDay)));
}

int TurnTableHelper::GetStarCount() {
    return std::max(0, KeyValueUtils::GetInt(KeyValueUtils::TURN_TABLE_STAR_COUNT));
}

void TurnTableHelper::AddStars(int gained) {
    if (gained != 0 && TurnTableEventVaild())
        ChangeStarCount(gained);
}

void TurnTableHelper::ChangeStarCount(int starCount, bool force) {
    // Forgiving a debt would let a player earn, spend and give back the same stars for ever.
    if (force)
        KeyValueUtils::SetInt(KeyValueUtils::TURN_TABLE_STAR_COUNT, starCount);
    else
        AddToCount(KeyValueUtils::TURN_TABLE_STAR_COUNT, starCount);
    TurnTableEvent::Trigger(StarChangeEventName, GetStarCount());
}

int TurnTableHelper::GetTurnCount() {
    return KeyValueUtils::GetInt(KeyValueUtils::TURN_TABLE_TURN_COUNT);
}

void TurnTableHelper::AddTurnCount(int count) {
    AddToCount(KeyValueUtils::TURN_TABLE_TURN_COUNT, count);
}

} // namespace vistrel
