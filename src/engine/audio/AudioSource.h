#pragma once

#include "engine/audio/PlayHead.h"
#include "engine/scene/Component.h"

#include <optional>

namespace vistrel {

// Plays one clip at a time. It stops when its node is hidden.
class AudioSource : public Component {
public:
    const AudioClipPtr& Clip() const { return clip; }
    // Another clip stops the one that plays.
    void SetClip(AudioClipPtr newClip);

    // Goes on after a pause, and starts over otherwise.
    void Play();
    void Stop();
    void Pause();
    void UnPause();
    bool IsPlaying() const { return HasVoice() && !head->Settings().paused; }
    bool IsPaused() const { return HasVoice() && head->Settings().paused; }

    // Seconds into the clip. Set while stopped, it is where the next Play begins.
    double Position() const { return HasVoice() ? head->Position() : startPosition; }
    void SetPosition(double seconds);

    bool Loop() const { return loop; }
    void SetLoop(bool value);
    bool Mute() const { return mute; }
    void SetMute(bool value);
    float Volume() const { return volume; }
    void SetVolume(float value);
    float Pitch() const { return pitch; }
    void SetPitch(float value);

    void Wake() override;
    void OnDisable() override { Stop(); }

private:
    bool HasVoice() const { return head && !head->HasEnded(); }
    VoiceSettings Settings(bool paused) const { return {mute ? 0 : volume, pitch, loop, paused}; }
    void StartVoice(double fromSeconds, bool paused);
    void AdjustVoice(bool paused);

    AudioClipPtr clip;
    std::optional<PlayHead> head;
    SoundDevice::Voice voice = 0;
    double startPosition = 0;
    float volume = 1;
    float pitch = 1;
    bool loop = false;
    bool mute = false;
};

} // namespace vistrel
