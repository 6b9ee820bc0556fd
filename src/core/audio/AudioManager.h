#pragma once

#include "core/audio/AudioName.h"
#include "core/base/ZuSingleton.h"
#include "engine/audio/SoundDevice.h"
#include "engine/base/Signal.h"
#include "engine/motion/Tween.h"
#include "host/MessageCallback.h"

#include <map>

namespace vistrel {

class AudioSource;
class Bundle;

// The one player of music, sounds and vibration. It follows the player's three switches and the host's silence, and
// brings everything back after an ad. Clips are named as in AudioName, or as in a level's bundle, in any case.
class AudioManager : public ZuSingleton<AudioManager>, public IMessageCallback {
public:
    // Music, sound, vibration.
    using AudioStateChange = std::function<void(bool, bool, bool)>;

    // Applies the saved switches and starts the music.
    void Initialize();

    // Starts a second later. Looping music that is already on goes on.
    void PlayMusic(std::string_view musicName, bool loop = true);
    // Pauses, and goes on. Neither waits for a start that is pending.
    void StopMusic();
    void StartMusic();

    // A looping sound never runs twice.
    void PlaySound(std::string_view soundName, bool loop = false);
    void StopSound(std::string_view soundName);
    void PauseSound(std::string_view soundName);
    void ResumeSound(std::string_view soundName);
    void StopAllSound();
    void PlayVibrate();

    // These toggle a switch and save it.
    void SwitchMusicState();
    void SwitchSoundState();
    void SwitchShakeState();
    // These set it without saving.
    void SwitchMusicState(bool mute);
    void SwitchSoundState(bool mute);
    void SwitchShakeState(bool mute);
    // These only mute the sources.
    void SetMusicState(bool mute);
    void SetSoundState(bool mute);

    bool GetMusicMuteState() const { return muteMusic; }
    bool GetSoundMuteState() const { return muteSound; }
    bool GetShakeMuteState() const { return muteShake; }

    // Hears what is muted.
    void AddSwitchListener(Owner owner, AudioStateChange listener);
    // Hears what is on.
    void AddSwitchListenerNormal(Owner owner, AudioStateChange listener);

    // Lets a level's own sounds play by name, until they are unloaded.
    void LoadMusicFile(const std::shared_ptr<const Bundle>& bundle);
    void UnloadABAudioClip();

    // An ad begins, and ends.
    void OnPauseBtnClick();
    void OnResumeBtnClick();
    // Takes the sound device anew and lets every source go on where it was.
    void SafeReset();
    // Keeps a reset from bringing these loops back, and clears NeedRecheck.
    void StopLoopSound(const std::vector<std::string>& loopSoundList);
    // While it is set, a reset waits before it restores.
    bool NeedRecheck = false;

    void CopyOriginConfig();

    void OnMessageReceived(const Message& msg) override;
    void Wake() override;
    void Start() override { CopyOriginConfig(); }
    void OnEnable() override;
    void OnDisable() override;

    // Spares: nothing in the game calls these.
    void RemoveSwitchListener(const Owner& owner);
    void RemoveSwitchListenerNormal(const Owner& owner);
    const AudioConfiguration& GetNewConfig() const { return originCfg; }

private:
    enum class Activity { Idle, Playing, Paused };

    struct AudioSourceState {
        Ref<AudioSource> source;
        AudioClipPtr clip;
        bool isPaused;
        double time;
        float volume;
        bool loop;
        float pitch;
    };

    AudioClipPtr FindClip(std::string_view name);
    AudioSource* FindSound(std::string_view name, Activity activity);
    AudioSource& FreeSoundSource();
    void NotifySwitches();
    void SaveSwitches() const;

    Routine SafeResetRoutine();
    void SaveAllAudioSourceStates();
    void RestoreAllAudioSourceStates();
    // During a reset every source is stopped, and these go by the state that it will be given back.
    AudioSourceState* SavedStateOf(const AudioSource& source);
    Activity ActivityOf(const AudioSource& source);
    void SetPaused(AudioSource& source, bool paused);
    void Stop(AudioSource& source);

    bool muteMusic = false;
    bool muteSound = false;
    bool muteShake = false;
    bool hostMute = false;
    Signal<bool, bool, bool> onAudioStateChange;
    Signal<bool, bool, bool> onAudioStateChange2;

    AudioSource* musicAS = nullptr;
    Node* soundASTF = nullptr;
    std::vector<AudioSource*> soundASs;
    std::map<std::string, AudioClipPtr> audioDic;
    std::vector<std::string> abAudioList;
    std::string curBgmName;
    Tween delayedMusicStart;

    std::vector<AudioSourceState> audioSourceStates; // only during a reset
    RoutineHandle reset;
    AudioConfiguration originCfg;
};
extern template class ZuSingleton<AudioManager>;

} // namespace vistrel
