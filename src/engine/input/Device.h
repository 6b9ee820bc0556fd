#pragma once

#include "engine/base/Math.h"
#include "engine/base/Single.h"

#include <vector>

namespace vistrel {

enum class BatteryStatus { Unknown, Charging, Discharging, NotCharging, Full };
enum class DeviceOrientation { Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, FaceUp, FaceDown };

// What the machine offers beside screen and fingers. A desktop has no sensors and reports none; tests set the fields.
// Without a window nothing here reaches the real machine.
class Device : public Single<Device> {
public:
    BatteryStatus batteryStatus = BatteryStatus::Unknown;
    DeviceOrientation orientation = DeviceOrientation::Unknown;
    bool hasGyroscope = false;
    bool gyroscopeEnabled = false; // the game wants its readings, where there is one
    Vec3 acceleration;
    Vec3 gravity;
    Vec3 rotationRate;

    // Keeps the screen saver away.
    bool neverSleep = false;

    std::string Clipboard() const;
    void SetClipboard(std::string text);

    // Where text is being typed, for the input method's list and a screen keyboard; none when it no longer is.
    void SetTypingArea(std::optional<Rect> screenPixels);

    // Only http, https, mailto and market links are opened. False, with a warning, for any other.
    bool OpenLink(const std::string& link);
    const std::vector<std::string>& OpenedLinks() const { return openedLinks; }

private:
    std::string clipboard;
    std::vector<std::string> openedLinks;
};

} // namespace vistrel
