#include "engine/audio/AudioSource.h"

namespace vistrel {
namespace {

constexpr float lowestPitch = 0.05f;
constexpr float highestPitch = 3;

} // namespace

// A new output knows nothing of what played on the old one.
void AudioSource::Wake() {
    SoundDevice::I().onConfigurationChanged.Add(this, [this] {
        if (HasVoice())
            StartVoice(Position(), IsPaused());
    });
}

void AudioSource::SetClip(AudioClipPtr newClip) {
    if (newClip == clip)
        return;
    Stop();
    clip = std::move(newClip);
}

void AudioSource::Play() {
    if (IsPaused())
        UnPause();
    else if (clip && IsRunning())
        StartVoice(startPosition, false);
}

void AudioSource::Stop() {
    if (head)
        SoundDevice::I().Stop(voice);
    head.reset();
    startPosition = 0;
}

void AudioSource::Pause() {
    AdjustVoice(true);
}

void AudioSource::UnPause() {
    AdjustVoice(false);
}

void AudioSource::SetPosition(double seconds) {
    const double position = clip && seconds > 0 && seconds < clip->length ? seconds : 0;
    if (HasVoice())
        StartVoice(position, IsPaused());
    else
        startPosition = position;
}

void AudioSource::SetLoop(bool value) {
    loop = value;
    AdjustVoice(IsPaused());
}

void AudioSource::SetMute(bool value) {
    mute = value;
    AdjustVoice(IsPaused());
}

void AudioSource::SetVolume(float value) {
    volume = std::clamp(value, 0.f, 1.f);
    AdjustVoice(IsPaused());
}

void AudioSource::SetPitch(float value) {
    pitch = std::clamp(value, lowestPitch, highestPitch);
    AdjustVoice(IsPaused());
}

void AudioSource::StartVoice(double fromSeconds, bool paused) {
    Stop();
    head.emplace(clip->length, fromSeconds, Settings(paused));
    voice = SoundDevice::I().Start(clip, fromSeconds, Settings(paused));
}

void AudioSource::AdjustVoice(bool paused) {
    if (!HasVoice())
        return;
    head->Adjust(Settings(paused));
    SoundDevice::I().Adjust(voice, Settings(paused));
}

} // namespace vistrel
