#pragma once

#include "engine/audio/SoundDevice.h"

namespace vistrel {

// How far a voice has come in its clip, by the unscaled time of the frames.
class PlayHead {
public:
    PlayHead(double clipLength, double fromSeconds, const VoiceSettings& settings);

    double Position() const;
    bool HasEnded() const { return Position() >= length; }

    const VoiceSettings& Settings() const { return settings; }
    void Adjust(const VoiceSettings& newSettings);

private:
    double length;
    double from;
    double since;
    VoiceSettings settings;
};

} // namespace vistrel
