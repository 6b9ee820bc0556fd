#include "modes/museum/MuseumCommon.h"

#include "core/base/ClockText.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/MuseumStore.h"
#include "core/time/PersistentDate.h"
#include "engine/base/Random.h"
#include "shell/player/NotifyHelper.h"
#include "shell/windows/GameUtility.h"

#include <random>

namespace vistrel::museum {

int64_t MuseumCommon::ReadDate(std::optional<std::string>& saved) {
    const int64_t now = TimeUtility::TickCount();
    const int64_t seconds = PersistentDate::StringToTimestamp(saved.value_or(""));
    // An unreadable date would stand for decades of income.
    if (seconds > 0 && seconds <= now)
        return seconds;
    StampDate(saved, now);
    return now;
}

void MuseumCommon::StampDate(std::optional<std::string>& saved, int64_t seconds) {
    saved = PersistentDate::DateTimeToString(TimeUtility::ToLocalTime(seconds * 1000));
}

void MuseumCommon::SetFreeDT() {
    StampDate(MuseumStore::I().museumAvatarSaveData.freeGetDT);
    NotifyHelper::SetNotifyData(SystemDefine::NotifyEventID_2, true, DateTime::secondsPerDay);
}

void MuseumCommon::SetAdRefreshDT() {
    MuseumStore::I().museumAvatarSaveData.adRefreshDT = PersistentDate::DateTimeToString(TimeUtility::Now().Date());
}

std::string MuseumCommon::SetTimeText(int64_t seconds) {
    return CountdownText(seconds);
}

std::string MuseumCommon::SetTimeTextNoHour(int64_t seconds) {
    return MinutesText(seconds % DateTime::secondsPerHour);
}

int MuseumCommon::RandomNum(int lastNum, int dataCount, int firstNum) {
    std::set<int> taken{lastNum};
    return std::max(RandomNum(taken, dataCount, firstNum), firstNum);
}

int MuseumCommon::RandomNum(std::set<int>& taken, int dataCount, int firstNum) {
    std::vector<int> free;
    for (int number = firstNum; number < dataCount; ++number)
        if (!taken.contains(number))
            free.push_back(number);
    return free.empty() ? -1 : *taken.insert(free[Random::Range(0, static_cast<int>(free.size()))]).first;
}

std::vector<int> MuseumCommon::RandomNum(int wantNum, int dataCount) {
    return GameUtility::GetRandomRangeIndex(0, dataCount, std::min(wantNum, dataCount));
}

int MuseumCommon::GetRandomByWeight(std::span<const int> ids, std::span<const int> weights,
                                    std::span<const float> weightFactor) {
    if (ids.empty() || weights.empty())
        return -1;
    const int index = ids.size() == 1        ? 0
                      : weightFactor.empty() ? GameUtility::GetIndexByWeight(weights)
                                             : GameUtility::GetIndexByWeight(weights, weightFactor);
    return index >= 0 && index < std::ssize(ids) ? ids[index] : -1;
}

std::vector<Vec2> MuseumCommon::BezierCurveWithThree(Vec2 p1, Vec2 p2, Vec2 p3, int count) {
    std::vector<Vec2> points;
    for (float t = 0; t <= 1; t += 1.f / std::max(count, 1))
        points.push_back(Lerp(Lerp(p1, p2, t), Lerp(p2, p3, t), t));
    return points;
}

void MuseumCommon::ReadTablesIfMissing() {
    if (MuseumStore& store = MuseumStore::I(); store.webMuseumConfig.empty()) {
        store.ReadMuseumConfig();
        store.ReadOrCreateMuseumInfo();
    }
}

int MuseumCommon::AcquirePetCount() {
    return KeyValueUtils::GetInt(MuseumTables::flag_getpetcount);
}

void MuseumCommon::AddAcquirePetCount() {
    KeyValueUtils::SetInt(MuseumTables::flag_getpetcount, AcquirePetCount() + 1);
}

// Spares: nothing in the game calls these.
int MuseumCommon::GetRandomSeed() {
    return static_cast<int>(std::random_device()());
}

std::vector<std::pair<int, int>> MuseumCommon::SortByValue(const std::map<int, int>& values) {
    std::vector<std::pair<int, int>> pairs(values.begin(), values.end());
    std::ranges::sort(pairs, std::greater{}, &std::pair<int, int>::second);
    return pairs;
}

} // namespace vistrel::museum
