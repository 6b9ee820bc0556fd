#pragma once

#include "core/base/DateTime.h"

namespace vistrel {

// The time that countdowns, daily limits and rewards go by. Setting the device's clock does not move it (see
// TrustedClock). Its readings stand still between two calls of UpdateTime, which the hub makes once a second.
struct TimeUtility {
    // Without it the clock starts at its first reading, and never asks the network.
    static void Init(bool useNetTime);
    static void UpdateTime();

    // Local time.
    static DateTime Now();
    // Seconds and milliseconds since 1970 UTC.
    static int64_t TickCount();
    static int64_t TickCountms();

    static DateTime ToLocalTime(int64_t utcMillis);
    // When the clocks here show that, in seconds since 1970 UTC. In the hour that comes twice as summer ends, it is the
    // last time that they have shown it, or else all that begins then would seem an hour old, or still to come.
    static int64_t ToTimestamp(DateTime local);
    // A saved date that lies so far ahead comes from a clock that has since been corrected. One that a time zone can
    // explain does not, and counts as it is, or switching zones back and forth would pay each time.
    static bool IsBeyondAllZones(DateTime local);

    // Spares: nothing in the game calls these.
    static DateTime NowUtc();
    // Seconds since 1970 by the device's own clock, which is not to be trusted.
    static int64_t GetCurrentTimestamp();
};

// The trusted time at this very moment, and the developers' switch that lets the device's clock through.
struct TimeSystem {
    // UTC.
    static DateTime GetTime();
    static void ForbidCheck(bool forbid);
    static bool IsForbidCheck();
};

} // namespace vistrel
