#pragma once

#include "engine/base/Single.h"

#include <cstdint>
#include <string>

namespace vistrel {

// The time of the frames, in seconds. Game time follows the time scale; unscaled time does not.
//
// Game time can also stand still, as behind a pause window: for all components, tweens and routines of the eras before
// that window's, while the window itself moves. So Delta answers each of them for itself.
class Time : public Single<Time> {
public:
    static float Delta() { return HasStopped(Era()) ? 0 : I().delta; }
    // What begins from now on belongs to a new era, and so does what the caller still does.
    static void BeginEra() { I().era = ++I().newestEra; }
    // Stops the eras before this one, unless some are stopped already, or lets all go on.
    static void StandStill(bool still);
    static float UnscaledDelta() { return I().unscaledDelta; }
    static double Now() { return I().now; }
    static double UnscaledNow() { return I().unscaledNow; }
    static int64_t Frame() { return I().frame; }
    static float Scale() { return I().scale; }
    static void SetScale(float scale) { I().scale = scale; }

    // For the engine: a new frame begins.
    void Advance(float seconds);
    // For the engine: what begins keeps its era, and enters it whenever it is stepped.
    static int Era() { return I().era; }
    static bool HasStopped(int era) { return era < I().firstMovingEra; }
    static void Enter(int era) { I().era = era; }
    static void LeaveEra() { I().era = I().newestEra; }

private:
    float scale = 1;
    float delta = 0;
    float unscaledDelta = 0;
    double now = 0;
    double unscaledNow = 0;
    int64_t frame = 0;
    int era = 0;
    int newestEra = 0;
    int firstMovingEra = 0;
};
extern template class Single<Time>;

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
