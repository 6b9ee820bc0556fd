#include "core/time/TrustedClock.h"

#include "core/base/StoredRecord.h"
#include "engine/base/Time.h"
#include "engine/base/Workers.h"
#include "engine/draw/Screen.h"

namespace vistrel {
namespace {

constexpr const char* saveKey = "TrustedTime";
// Its age matters only after a restart of the device, when the saved time is the earliest that is believed.
constexpr double saveIntervalSeconds = 300;
constexpr int64_t toleratedSkewMillis = 60'000;
constexpr double firstRetrySeconds = 30;
constexpr double laterRetrySeconds = 300;
// An answer that took longer has been lying in the queue while the device slept.
constexpr double longestQuerySeconds = 20;

struct SavedTime {
    int64_t utcMillis = 0;
    int64_t steadyMillis = 0;
    std::string bootID;
};

template <class F> void Describe(F& f, SavedTime& r) {
    f("utcMillis", r.utcMillis);
    f("steadyMillis", r.steadyMillis);
    f("bootID", r.bootID);
}

int64_t SteadyMillis() {
    return static_cast<int64_t>(Clock::I().SteadySeconds() * 1000);
}

bool IsOfThisBoot(const SavedTime& saved) {
    return !saved.bootID.empty() && saved.bootID == Clock::I().BootID() && saved.steadyMillis <= SteadyMillis();
}

} // namespace

TrustedClock::TrustedClock() {
    Set(RecoverTime());
    Screen::I().onFocus.Add(this, [this](bool hasFocus) {
        if (!hasFocus)
            Save();
    });
}

int64_t TrustedClock::UtcMillis() const {
    return SteadyMillis() + offsetMillis;
}

void TrustedClock::FollowNetwork(NetworkQuery query) {
    networkQuery = std::move(query);
    AskNetwork();
}

void TrustedClock::Update() {
    const double now = Clock::I().SteadySeconds();
    if (now >= nextSave)
        Save();
    if (nextQuery && now >= *nextQuery)
        AskNetwork();
}

int64_t TrustedClock::RecoverTime() {
    const int64_t device = Clock::I().UtcMillis();
    const std::optional<SavedTime> saved = LoadRecord<SavedTime>(saveKey);
    if (!saved)
        return device;
    isGuess = !IsOfThisBoot(*saved);
    const int64_t trusted =
        isGuess ? std::max(device, saved->utcMillis) : saved->utcMillis + (SteadyMillis() - saved->steadyMillis);
    if (std::abs(device - trusted) > toleratedSkewMillis)
        Log::Warning("The device's clock is off by ", (device - trusted) / 1000, " seconds, and is ignored");
    return trusted;
}

void TrustedClock::Set(int64_t utcMillis) {
    offsetMillis = utcMillis - SteadyMillis();
    Save();
}

void TrustedClock::Save() {
    const int64_t steady = SteadyMillis();
    SaveRecord(saveKey, SavedTime{steady + offsetMillis, steady, Clock::I().BootID()});
    nextSave = Clock::I().SteadySeconds() + saveIntervalSeconds;
}

void TrustedClock::AskNetwork() {
    nextQuery.reset();
    Workers::I().Run(this, networkQuery, [this, askedAt = Clock::I().SteadySeconds()](int64_t utcMillis) {
        OnNetworkAnswer(utcMillis, askedAt);
    });
}

void TrustedClock::OnNetworkAnswer(int64_t utcMillis, double askedAt) {
    const double now = Clock::I().SteadySeconds();
    if (utcMillis <= 0 || now - askedAt > longestQuerySeconds) {
        nextQuery = now + (++failedQueries == 1 ? firstRetrySeconds : laterRetrySeconds);
        return;
    }
    isGuess = false;
    Set(utcMillis);
}

} // namespace vistrel
