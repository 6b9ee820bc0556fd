#pragma once

#include "engine/audio/PlayHead.h"

#include <map>

namespace vistrel {

// Makes no sound, but notes what would be heard, by the time of the frames.
class SilentSoundDevice : public SoundDevice {
public:
    // The device of a headless run; throws in any other.
    static SilentSoundDevice& Current();

    // The sorted names of the clips that can be heard now.
    std::vector<std::string> Audible() const;
    // How often the clip was started, muted or not.
    int StartCount(std::string_view clipName) const;

    Voice Start(AudioClipPtr clip, double fromSeconds, const VoiceSettings& settings) override;
    void Adjust(Voice voice, const VoiceSettings& settings) override;
    void Stop(Voice voice) override { voices.erase(voice); }
    AudioConfiguration Configuration() const override { return configuration; }
    void Reset(const AudioConfiguration& newConfiguration) override;
    void Vibrate() override { ++vibrations; }

    std::vector<std::string> started; // clip names, in order
    float volume = 1;
    int resets = 0;
    int vibrations = 0;

private:
    void ApplyVolume(float value) override { volume = value; }

    struct Playing {
        AudioClipPtr clip;
        PlayHead head;
    };

    std::map<Voice, Playing> voices;
    Voice lastVoice = 0;
    AudioConfiguration configuration;
};

} // namespace vistrel
