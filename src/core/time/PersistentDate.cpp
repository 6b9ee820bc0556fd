#include "core/time/PersistentDate.h"

#include "core/base/KeyValueUtils.h"
#include "core/time/TimeUtility.h"
#include "engine/base/Strings.h"

#include <array>

namespace vistrel {

std::string PersistentDate::DateTimeToString(DateTime date) {
    return Format("{0}-{1}-{2}-{3}-{4}-{5}", date.Year(), date.Month(), date.Day(), date.Hour(), date.Minute(),
                  date.Second());
}

DateTime PersistentDate::StringToDateTime(std::string_view text) {
    constexpr std::array<std::pair<int, int>, 6> ranges = {{{1, 9999}, {1, 12}, {1, 31}, {0, 23}, {0, 59}, {0, 59}}};
    const std::vector<std::string> parts = Split(text, '-');
    if (parts.size() != ranges.size())
        return {};

    std::array<int, ranges.size()> numbers;
    for (size_t i = 0; i < ranges.size(); ++i) {
        numbers[i] = ParseInt(parts[i]).value_or(-1);
        if (numbers[i] < ranges[i].first || numbers[i] > ranges[i].second)
            return {};
    }
    const auto [year, month, day, hour, minute, second] = numbers;
    const DateTime date(year, month, day, hour, minute, second);
    const bool monthHasThatDay = date.Day() == day;
    return monthHasThatDay ? date : DateTime();
}

void PersistentDate::SaveDatetime(std::string_view key) {
    SaveDatetime(key, TimeUtility::Now());
}

void PersistentDate::SaveDatetime(std::string_view key, DateTime date) {
    KeyValueUtils::SetString(key, DateTimeToString(date));
}

DateTime PersistentDate::LoadDatetime(std::string_view key) {
    return StringToDateTime(KeyValueUtils::GetString(key));
}

DateTime PersistentDate::LoadPastDatetime(std::string_view key) {
    if (LoadDatetime(key) > TimeUtility::Now())
        SaveDatetime(key);
    return LoadDatetime(key);
}

int64_t PersistentDate::StringToTimestamp(std::string_view text) {
    if (const DateTime date = StringToDateTime(text); date != DateTime())
        return TimeUtility::ToTimestamp(date);
    return ParseInt64(text).value_or(0);
}

void PersistentDate::SaveTimestamp(std::string_view key) {
    SaveTimestamp(key, GetCurrentTimestamp());
}

void PersistentDate::SaveTimestamp(std::string_view key, int64_t seconds) {
    KeyValueUtils::SetString(key, Concat(seconds));
}

int64_t PersistentDate::LoadTimestamp(std::string_view key) {
    return StringToTimestamp(KeyValueUtils::GetString(key));
}

int64_t PersistentDate::LoadPastTimestamp(std::string_view key) {
    if (LoadTimestamp(key) > GetCurrentTimestamp())
        LoadDatetime(key) == DateTime() ? SaveTimestamp(key) : SaveDatetime(key); // in the form that it had
    return LoadTimestamp(key);
}

int64_t PersistentDate::GetCurrentTimestamp() {
    return TimeUtility::TickCount();
}

} // namespace vistrel
