#include "engine/audio/PlayHead.h"

#include "engine/base/Time.h"

namespace vistrel {

PlayHead::PlayHead(double clipLength, double fromSeconds, const VoiceSettings& settings)
    : length(clipLength), from(fromSeconds), since(Time::UnscaledNow()), settings(settings) {}

double PlayHead::Position() const {
    const double position = from + (settings.paused ? 0 : (Time::UnscaledNow() - since) * settings.pitch);
    return settings.loop ? std::fmod(position, length) : position;
}

void PlayHead::Adjust(const VoiceSettings& newSettings) {
    if (!HasEnded())
        *this = PlayHead(length, Position(), newSettings);
}

} // namespace vistrel
