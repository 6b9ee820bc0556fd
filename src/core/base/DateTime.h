#pragma once

#include <compare>
#include <cstdint>

namespace vistrel {

// A reading of a calendar and a wall clock, without a time zone, to the millisecond. The default is the earliest one,
// the first moment of year 1, which is also what a date that was never saved reads as.
class DateTime {
public:
    static constexpr int secondsPerHour = 3600;
    static constexpr int secondsPerDay = 24 * secondsPerHour;

    constexpr DateTime() = default;
    // What is out of range carries over: the 32nd of January is the 1st of February.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    // Counted from 1970-01-01 00:00.
    static DateTime FromMillis(int64_t millis);
    int64_t Millis() const { return millis; }

    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const;
    int Minute() const;
    int Second() const;
    // The same day at 00:00.
    DateTime Date() const;

    DateTime AddSeconds(double seconds) const;
    DateTime AddHours(double hours) const { return AddSeconds(hours * secondsPerHour); }
    DateTime AddDays(double days) const { return AddSeconds(days * secondsPerDay); }

    // How many midnights lie between the two; negative when the other one is later. There is no such function for
    // seconds: wall clocks jump, and the time that has passed is the difference of two timestamps.
    int CalendarDaysSince(DateTime earlier) const;

    auto operator<=>(const DateTime&) const = default;

private:
    int64_t millis = -62'135'596'800'000;
};

} // namespace vistrel
