#include "engine/audio/SoundDevice.h"

#include "engine/Engine.h"
#include "engine/audio/SilentSoundDevice.h"

namespace vistrel {

std::unique_ptr<SoundDevice> SoundDevice::MakeDefault() {
    return Engine::I().IsHeadless() ? std::make_unique<SilentSoundDevice>() : MakeReal();
}

void SoundDevice::SetVolume(float volume) {
    wantedVolume = volume;
    ApplyVolume(isMuted ? 0 : wantedVolume);
}

void SoundDevice::Mute(bool mute) {
    if (std::exchange(isMuted, mute) != mute)
        SetVolume(wantedVolume);
}

} // namespace vistrel
