#include "engine/audio/SilentSoundDevice.h"

namespace vistrel {

SilentSoundDevice& SilentSoundDevice::Current() {
    return dynamic_cast<SilentSoundDevice&>(SoundDevice::I());
}

std::vector<std::string> SilentSoundDevice::Audible() const {
    std::vector<std::string> names;
    for (const auto& [voice, playing] : voices) {
        const VoiceSettings& settings = playing.head.Settings();
        if (!playing.head.HasEnded() && !settings.paused && settings.gain * volume > 0)
            names.push_back(playing.clip->name);
    }
    std::ranges::sort(names);
    return names;
}

int SilentSoundDevice::StartCount(std::string_view clipName) const {
    return static_cast<int>(std::ranges::count(started, clipName));
}

SoundDevice::Voice SilentSoundDevice::Start(AudioClipPtr clip, double fromSeconds, const VoiceSettings& settings) {
    std::erase_if(voices, [](const auto& entry) { return entry.second.head.HasEnded(); });
    started.push_back(clip->name);
    voices.emplace(++lastVoice, Playing{clip, PlayHead(clip->length, fromSeconds, settings)});
    return lastVoice;
}

void SilentSoundDevice::Adjust(Voice voice, const VoiceSettings& settings) {
    if (const auto found = voices.find(voice); found != voices.end())
        found->second.head.Adjust(settings);
}

void SilentSoundDevice::Reset(const AudioConfiguration& newConfiguration) {
    configuration = newConfiguration;
    voices.clear();
    ++resets;
}

} // namespace vistrel
