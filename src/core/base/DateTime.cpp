#include "core/base/DateTime.h"

#include <chrono>
#include <cmath>

namespace vistrel {
namespace {

using namespace std::chrono;

sys_days DayOf(int64_t millis) {
    return floor<days>(sys_time<milliseconds>(milliseconds(millis)));
}

hh_mm_ss<milliseconds> TimeOfDay(int64_t millis) {
    return hh_mm_ss(milliseconds(millis) - DayOf(millis).time_since_epoch());
}

} // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
    const sys_days firstOfMonth = (std::chrono::year(year) / January + months(month - 1)) / 1;
    const milliseconds sinceEpoch =
        firstOfMonth.time_since_epoch() + days(day - 1) + hours(hour) + minutes(minute) + seconds(second);
    millis = sinceEpoch.count();
}

DateTime DateTime::FromMillis(int64_t millis) {
    DateTime date;
    date.millis = millis;
    return date;
}

int DateTime::Year() const {
    return static_cast<int>(year_month_day(DayOf(millis)).year());
}

int DateTime::Month() const {
    return static_cast<unsigned>(year_month_day(DayOf(millis)).month());
}

int DateTime::Day() const {
    return static_cast<unsigned>(year_month_day(DayOf(millis)).day());
}

int DateTime::Hour() const {
    return TimeOfDay(millis).hours().count();
}

int DateTime::Minute() const {
    return TimeOfDay(millis).minutes().count();
}

int DateTime::Second() const {
    return TimeOfDay(millis).seconds().count();
}

DateTime DateTime::Date() const {
    return FromMillis(milliseconds(DayOf(millis).time_since_epoch()).count());
}

DateTime DateTime::AddSeconds(double seconds) const {
    return FromMillis(millis + std::llround(seconds * 1000));
}

int DateTime::CalendarDaysSince(DateTime earlier) const {
    return (DayOf(millis) - DayOf(earlier.millis)).count();
}

} // namespace vistrel
