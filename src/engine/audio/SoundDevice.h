#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/base/Signal.h"
#include "engine/base/Single.h"

namespace vistrel {

struct AudioConfiguration {
    int sampleRate = 44100;
    int voices = 64;
};

struct VoiceSettings {
    float gain = 1;
    float pitch = 1;
    bool loop = false;
    bool paused = false;
};

// Where sound comes out. It only obeys and never makes a frame wait; AudioSource knows what plays and how far it is.
// A headless run has a SilentSoundDevice.
class SoundDevice : public Single<SoundDevice> {
public:
    using Voice = int;

    static std::unique_ptr<SoundDevice> MakeDefault();
    // The machine's own output, opened in the background. Where there is none, it is silent.
    static std::unique_ptr<SoundDevice> MakeReal();
    virtual ~SoundDevice() = default;

    // A voice that has ended ignores what it is told.
    virtual Voice Start(AudioClipPtr clip, double fromSeconds, const VoiceSettings& settings) = 0;
    virtual void Adjust(Voice voice, const VoiceSettings& settings) = 0;
    virtual void Stop(Voice voice) = 0;

    // Of everything together.
    void SetVolume(float volume);
    // Whatever the volume is.
    void Mute(bool mute);
    virtual AudioConfiguration Configuration() const = 0;
    // Takes the output anew, after another program had it. All voices end.
    virtual void Reset(const AudioConfiguration& configuration) = 0;
    virtual void Vibrate() = 0;

    // The output was unplugged and another one is taken. All voices have ended.
    Signal<> onConfigurationChanged;

private:
    virtual void ApplyVolume(float volume) = 0;

    float wantedVolume = 1;
    bool isMuted = false;
};

} // namespace vistrel
