/*
 * Ties three toggles to the audio manager both ways: a changed toggle tells the manager to switch,
 * and the manager's listener sets the toggles.
 */
#include "shell/windows/widgets/AudioSwitches.h"

#include "core/audio/AudioManager.h"
#include "engine/ui/Button.h"

namespace vistrel {

void AudioSwitches::Wake() {
    // The handlers ignore the toggle's new value, so the toggles have to be kept in step with the
    // manager.
    Child<Toggle>("music")->onChanged.Add(this, [](bool) { AudioManager::I().SwitchMusicState(); });
    Child<Toggle>("soundeffect")->onChanged.Add(this, [](bool) { AudioManager::I().SwitchSoundState(); });
    Child<Toggle>("shake")->onChanged.Add(this, [](bool) { AudioManager::I().SwitchShakeState(); });

    AudioManager& audio = AudioManager::I();
    audio.AddSwitchListener(this, std::bind_front(&AudioSwitches::SetAudioIcon, this));
    SetAudioIcon(audio.GetMusicMuteState(), audio.GetSoundMuteState(), audio.GetShakeMuteState());
}

void AudioSwitches::SetAudioIcon(bool muteMusic, bool muteSound, bool muteShake) {
    // The flags say muted and the toggles say on, hence the negation.
    Child<Toggle>("music")->SetOn(!muteMusic);
    Child<Toggle>("soundeffect")->SetOn(!muteSound);
    Child<Toggle>("shake")->SetOn(!muteShake);
}

} // namespace vistrel
