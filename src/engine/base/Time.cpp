/*
 * Moves the frame time on and reads the device's clocks. Advance sets the deltas of a frame and
 * adds them up, while StandStill sets the era from which things still move; as long as one is set,
 * game time is held and unscaled time runs on. DeviceClock is the body that Clock gets unless
 * another is put in.
 */
#include "engine/base/Time.h"

#include <chrono>
#include <ctime>
#include <fstream>

namespace vistrel {

template class Single<Time>;
namespace {

class DeviceClock : public Clock {
public:
    int64_t UtcMillis() const override {
        return std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1);
    }

    int UtcOffsetSeconds(int64_t utcMillis) const override {
        const std::time_t moment = utcMillis / 1000;
        std::tm local{};
        return localtime_r(&moment, &local) ? static_cast<int>(local.tm_gmtoff) : 0;
    }

    double SteadySeconds() const override {
        // Unlike the standard steady clock, this one goes on while the device sleeps.
        timespec now{};
        clock_gettime(CLOCK_BOOTTIME, &now);
        return now.tv_sec + now.tv_nsec / 1e9;
    }

    std::string BootID() const override {
        std::string id;
        std::ifstream("/proc/sys/kernel/random/boot_id") >> id;
        return id;
    }
};

} // namespace

void Time::Advance(float seconds) {
    unscaledDelta = seconds;
    delta = seconds * scale;
    unscaledNow += unscaledDelta;
    if (firstMovingEra == 0)
        now += delta;
    ++frame;
}

void Time::StandStill(bool still) {
    Time& time = I();
    // Zero means that nothing is stopped. A second stop keeps the first bound: if era 1 stopped
    // era 0, a window of era 2 leaves era 1 moving.
    if (!still)
        time.firstMovingEra = 0;
    else if (time.firstMovingEra == 0)
        time.firstMovingEra = time.newestEra;
}

std::unique_ptr<Clock> Clock::MakeDefault() {
    return std::make_unique<DeviceClock>();
}

} // namespace vistrel
