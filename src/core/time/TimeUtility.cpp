#include "core/time/TimeUtility.h"

#include "core/time/TrustedClock.h"
#include "engine/base/Time.h"
#include "engine/data/Settings.h"
#include "host/VexelAgent.h"

namespace vistrel {
namespace {

struct Readings : Single<Readings> {
    std::optional<int64_t> utcMillis; // as of the last UpdateTime
    bool _forbidCheck = false;
};

TrustedClock::NetworkQuery QueryFor(const std::string& server) {
    return [server]() -> int64_t {
        try {
            return VexelAgent::RequestTimestampFromNtpThrow(server);
        } catch (const std::exception& failure) {
            Log::Info("There is no time from the network: ", failure.what()); // as for everybody who plays offline
            return 0;
        }
    };
}

} // namespace

void TimeUtility::Init(bool useNetTime) {
    const std::string server = Settings::I()["host.ntpServer"].AsString();
    // A run on a manual clock must repeat itself, whatever the real date is.
    if (useNetTime && !server.empty() && !Clock::I().IsManual())
        TrustedClock::I().FollowNetwork(QueryFor(server));
    UpdateTime();
}

void TimeUtility::UpdateTime() {
    TrustedClock::I().Update();
    Readings::I().utcMillis = TimeSystem::GetTime().Millis();
}

DateTime TimeUtility::Now() {
    return ToLocalTime(TickCountms());
}

int64_t TimeUtility::TickCount() {
    return TickCountms() / 1000;
}

int64_t TimeUtility::TickCountms() {
    if (!Readings::I().utcMillis)
        UpdateTime();
    return *Readings::I().utcMillis;
}

DateTime TimeUtility::ToLocalTime(int64_t utcMillis) {
    return DateTime::FromMillis(utcMillis).AddSeconds(Clock::I().UtcOffsetSeconds(utcMillis));
}

int64_t TimeUtility::ToTimestamp(DateTime local) {
    const auto withOffsetOf = [&](DateTime day) {
        return local.AddSeconds(-Clock::I().UtcOffsetSeconds(day.Millis())).Millis();
    };
    const int64_t first = withOffsetOf(local.AddDays(-1));
    const int64_t second = withOffsetOf(local.AddDays(1));
    const bool isSecond = ToLocalTime(second) == local && (second <= TickCountms() || ToLocalTime(first) != local);
    return (isSecond ? second : first) / 1000;
}

bool TimeUtility::IsBeyondAllZones(DateTime local) {
    constexpr int hoursBetweenFarthestZones = 26;
    return local > Now().AddHours(hoursBetweenFarthestZones);
}

DateTime TimeSystem::GetTime() {
    return DateTime::FromMillis(IsForbidCheck() ? Clock::I().UtcMillis() : TrustedClock::I().UtcMillis());
}

void TimeSystem::ForbidCheck(bool forbid) {
    Readings::I()._forbidCheck = forbid;
}

bool TimeSystem::IsForbidCheck() {
    return Readings::I()._forbidCheck;
}

// Spares: nothing in the game calls these.
DateTime TimeUtility::NowUtc() {
    return DateTime::FromMillis(TickCountms());
}

int64_t TimeUtility::GetCurrentTimestamp() {
    return Clock::I().UtcMillis() / 1000;
}

} // namespace vistrel
