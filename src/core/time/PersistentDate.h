#pragma once

#include "core/base/DateTime.h"

#include <string>
#include <string_view>

namespace vistrel {

// Dates and timestamps in the preference store. A date is local time, written as "2021-12-5-0-0-0", and a timestamp
// the number of seconds since 1970 UTC. What lasts for hours is read as a timestamp, whichever of the two was saved, so
// that summer time neither lengthens nor shortens it.
struct PersistentDate {
    static std::string DateTimeToString(DateTime date);
    // The earliest date when the text is unreadable.
    static DateTime StringToDateTime(std::string_view text);

    // Without a value, these two save the trusted now.
    static void SaveDatetime(std::string_view key);
    static void SaveDatetime(std::string_view key, DateTime date);
    static DateTime LoadDatetime(std::string_view key);
    // For a date that says since when. One that lies ahead was saved by a clock that has since been corrected; unless
    // it counted as now, and were saved so, its feature would stand still until then.
    static DateTime LoadPastDatetime(std::string_view key);

    // Of either form. 0 when the text is unreadable.
    static int64_t StringToTimestamp(std::string_view text);

    static void SaveTimestamp(std::string_view key);
    static void SaveTimestamp(std::string_view key, int64_t seconds);
    static int64_t LoadTimestamp(std::string_view key);
    // For one that says since when, as above.
    static int64_t LoadPastTimestamp(std::string_view key);

    // The trusted time in seconds since 1970.
    static int64_t GetCurrentTimestamp();
};

} // namespace vistrel
