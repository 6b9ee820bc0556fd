#pragma once

// Events of the device's motion and battery. Where it has no such sensor, they have become clicks.

#include "engine/input/Device.h"
#include "modes/scenes/engine/AdditionActions.h"
#include "modes/scenes/engine/EventsOf.h"
#include "modes/scenes/watchers/Watcher.h"

namespace vistrel::scenes::watch {

inline bool IsAxis(Axis axis) {
    return axis >= Axis::X && axis <= Axis::Z;
}

class Shake : public Watcher {
    static constexpr float jolt = 0.8f; // in g, from one frame to the next

    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override {
        for (ZuEvent& event : EventsOf(clause, kind)) {
            const Vec3 now = Device::I().acceleration;
            const Vec3 before = std::exchange(trigger.previousAcc, now);
            if (std::max({now.x - before.x, now.y - before.y, now.z - before.z}) > jolt)
                trigger.Test(clause, event);
        }
    }
};

class Overturn : public Watcher {
    void Step(ZuTrigger& trigger, Clause&, ActionType kind) override {
        const DeviceOrientation orientation = Device::I().orientation;
        if (orientation == DeviceOrientation::PortraitUpsideDown || orientation == DeviceOrientation::FaceDown)
            trigger.Raise(kind);
    }
};

class Gyroscope : public Watcher {
    static constexpr float tilt = 0.4f; // in g

    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override {
        for (ZuEvent& event : EventsOf(clause, kind)) {
            const Axis axis = IsAxis(event.gyroscopeAxis) ? event.gyroscopeAxis : Axis::Z;
            if (ComponentOf(Device::I().acceleration, axis) - ComponentOf(trigger.previousAcc, axis) > tilt)
                trigger.Test(clause, event);
        }
    }
};

class GyroscopePro : public Watcher {
    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override {
        for (ZuEvent& event : EventsOf(clause, kind)) {
            const GyroValue& range = event.gyroPro;
            const float gravity = ComponentOf(Device::I().gravity, range.axis);
            if (IsAxis(range.axis) && gravity >= range.valueMin && gravity <= range.valueMax)
                trigger.Test(clause, event);
        }
    }
};

// Never takes effect: it feeds how far the device has been turned, from 0 to 1.
class GyroAttitude : public Watcher {
    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override {
        for (ZuEvent& event : EventsOf(clause, kind)) {
            if (IsAxis(event.checkAxis))
                turn = ComponentOf(Device::I().rotationRate, event.checkAxis) * event.gyroFactor;
            gyroResult = Clamp01(gyroResult - turn);
            FeedAdditionActions(trigger.Scene(), event, gyroResult);
        }
    }

    float turn = 0;
    float gyroResult = 0;
};

// A device that was charging all along does not count.
class PhoneCharging : public Watcher {
    void Step(ZuTrigger& trigger, Clause&, ActionType kind) override {
        isDischarging |= Device::I().batteryStatus == BatteryStatus::Discharging;
        if (isDischarging && Device::I().batteryStatus == BatteryStatus::Charging)
            trigger.Raise(kind);
    }

    bool isDischarging = false;
};

} // namespace vistrel::scenes::watch
