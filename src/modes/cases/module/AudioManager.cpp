#include "modes/cases/module/AudioManager.h"

#include "core/audio/AudioManager.h"
#include "modes/cases/module/BuildConfig.h"

namespace vistrel::cases {

void AudioManager::FixPlaySoundState(bool canPlay) {
    if (!canPlay)
        StopSound();
}

void AudioManager::PlaySound(const char* clip) {
    if (auto& player = vistrel::AudioManager::I(); !player.GetSoundMuteState())
        player.PlaySound(clip);
}

void AudioManager::StopSound() {
    for (const char* sound : {Sounds::dialog_show, Sounds::text_input_clip, Sounds::right_before_cilp,
                              Sounds::over_clip, Sounds::douts_finish, Sounds::fail, Sounds::truth})
        vistrel::AudioManager::I().StopSound(sound);
}

} // namespace vistrel::cases
