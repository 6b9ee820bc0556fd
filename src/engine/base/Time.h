#pragma once

#include "engine/base/Single.h"

#include <cstdint>
#include <string>

namespace vistrel {

// The time of the frames, in seconds. Game time follows the time scale; unscaled time does not.
class Time : public Single<Time> {
public:
    static float Delta() { return I().delta; }
    static float UnscaledDelta() { return I().unscaledDelta; }
    static double Now() { return I().now; }
    static double UnscaledNow() { return I().unscaledNow; }
    static int64_t Frame() { return I().frame; }
    static float Scale() { return I().scale; }
    static void SetScale(float scale) { I().scale = scale; }

    // For the engine: a new frame begins.
    void Advance(float seconds);

private:
    float scale = 1;
    float delta = 0;
    float unscaledDelta = 0;
    double now = 0;
    double unscaledNow = 0;
    int64_t frame = 0;
};

// The device's clocks. The player can set the date, so nothing of value should depend on it unchecked.
class Clock : public Single<Clock> {
public:
    static std::unique_ptr<Clock> MakeDefault();
    virtual ~Clock() = default;

    virtual int64_t UtcMillis() const = 0;
    // Local time minus UTC, at that moment.
    virtual int UtcOffsetSeconds(int64_t utcMillis) const = 0;
    // Counts from some moment in the past and never jumps.
    virtual double SteadySeconds() const = 0;
    // The same for as long as the steady clock keeps counting, which is until the device restarts. Empty when unknown.
    virtual std::string BootID() const = 0;
    virtual bool IsManual() const { return false; }
};

// A clock for tests and scripted plays: it moves with the frames, and when told to.
class ManualClock : public Clock {
public:
    int64_t UtcMillis() const override { return dateMillis + static_cast<int64_t>(SteadySeconds() * 1000); }
    int UtcOffsetSeconds(int64_t) const override { return utcOffsetSeconds; }
    double SteadySeconds() const override { return skippedSeconds + Time::UnscaledNow(); }
    std::string BootID() const override { return bootID; }
    bool IsManual() const override { return true; }

    // Time passes without frames.
    void Skip(double seconds) { skippedSeconds += seconds; }
    // Somebody sets the date; steady time is not touched.
    void SetUtcMillis(int64_t millis) { dateMillis += millis - UtcMillis(); }

    int utcOffsetSeconds = 0;
    std::string bootID;

private:
    int64_t dateMillis = 1'773'741'600'000; // 2026-03-17 10:00 UTC, a plain Tuesday
    double skippedSeconds = 0;
};

} // namespace vistrel
