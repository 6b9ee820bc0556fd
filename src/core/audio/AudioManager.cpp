#include "core/audio/AudioManager.h"

#include "core/base/Debuger.h"
#include "core/base/Search.h"
#include "core/base/SystemDefine.h"
#include "core/config/PlayerStore.h"
#include "engine/audio/AudioSource.h"
#include "engine/io/Bundle.h"
#include "host/MessageFlow.h"

namespace vistrel {

template class ZuSingleton<AudioManager>;
namespace {

constexpr std::string_view audioResPath = "AudioClip/";
constexpr float musicDelaySeconds = 1;
constexpr double resetSeconds = 0.2;

bool IsNamed(const AudioClipPtr& clip, std::string_view name) {
    return clip && ToLower(clip->name) == ToLower(name);
}

} // namespace

void AudioManager::Wake() {
    ZuSingleton::Wake();
    musicAS = &GetNode().AddChild("Music").Add<AudioSource>();
    soundASTF = &GetNode().AddChild("Sounds");
    MessageFlow::Register(SystemDefine::AudioSwitch, this, Schedulers::MainFramelet());
}

void AudioManager::OnEnable() {
    // On a new output the music starts over.
    SoundDevice::I().onConfigurationChanged.Add(this, [this] { musicAS->SetPosition(0); });
}

void AudioManager::OnDisable() {
    SoundDevice::I().onConfigurationChanged.Remove(this);
}

void AudioManager::Initialize() {
    const AudioInfo saved = PlayerStore::I().audioInfo;
    SwitchMusicState(saved.muteMusic);
    SwitchSoundState(saved.muteSound);
    SwitchShakeState(saved.muteShake);
    PlayMusic(AudioName::BGM);
}

// Playing

AudioClipPtr AudioManager::FindClip(std::string_view name) {
    if (name.empty()) {
        Debuger::LogWarning("Vexel:尝试播放了空命名的音频!");
        return nullptr;
    }
    const std::string key = ToLower(name);
    if (const auto cached = audioDic.find(key); cached != audioDic.end())
        return cached->second;
    if (AudioClipPtr clip = AudioClip::Load(Concat(audioResPath, name)))
        return audioDic[key] = clip;
    Debuger::LogWarning("未找到名为", key, "的clip文件");
    return nullptr;
}

void AudioManager::PlayMusic(std::string_view musicName, bool loop) {
    const AudioClipPtr clip = FindClip(musicName);
    const bool isNew = musicName != curBgmName;
    if (!clip || (!isNew && loop))
        return;

    curBgmName = musicName;
    Stop(*musicAS);
    musicAS->SetClip(clip);
    musicAS->SetLoop(loop);
    delayedMusicStart.Kill();
    if (isNew)
        delayedMusicStart = tween::Delay(this, musicDelaySeconds, [this] { musicAS->Play(); });
    else
        musicAS->Play();
}

void AudioManager::StopMusic() {
    delayedMusicStart.Kill();
    SetPaused(*musicAS, true);
}

void AudioManager::StartMusic() {
    delayedMusicStart.Kill();
    if (SavedStateOf(*musicAS))
        SetPaused(*musicAS, false);
    else
        musicAS->Play();
}

void AudioManager::PlaySound(std::string_view soundName, bool loop) {
    const AudioClipPtr clip = FindClip(soundName);
    const auto playsIt = [&](const AudioSource* source) {
        return source->Clip() == clip && ActivityOf(*source) == Activity::Playing;
    };
    if (!clip || (loop && std::ranges::any_of(soundASs, playsIt)))
        return;

    AudioSource& source = FreeSoundSource();
    Stop(source);
    source.SetClip(clip);
    source.SetLoop(loop);
    source.Play();
}

AudioSource& AudioManager::FreeSoundSource() {
    for (AudioSource* source : soundASs)
        if (ActivityOf(*source) != Activity::Playing)
            return *source;
    AudioSource& added = *soundASs.emplace_back(&soundASTF->Add<AudioSource>());
    added.SetMute(muteSound || hostMute);
    return added;
}

AudioSource* AudioManager::FindSound(std::string_view name, Activity activity) {
    const auto found = std::ranges::find_if(soundASs, [&](const AudioSource* source) {
        return ActivityOf(*source) == activity && IsNamed(source->Clip(), name);
    });
    return found == soundASs.end() ? nullptr : *found;
}

void AudioManager::StopSound(std::string_view soundName) {
    if (AudioSource* source = FindSound(soundName, Activity::Playing))
        Stop(*source);
}

void AudioManager::PauseSound(std::string_view soundName) {
    if (AudioSource* source = FindSound(soundName, Activity::Playing))
        SetPaused(*source, true);
}

void AudioManager::ResumeSound(std::string_view soundName) {
    if (AudioSource* source = FindSound(soundName, Activity::Paused))
        SetPaused(*source, false);
}

void AudioManager::StopAllSound() {
    for (AudioSource* source : soundASs)
        Stop(*source);
}

void AudioManager::PlayVibrate() {
    if (!muteShake)
        SoundDevice::I().Vibrate();
}

// Switches

void AudioManager::SwitchMusicState() {
    SwitchMusicState(!muteMusic);
    SaveSwitches();
}

void AudioManager::SwitchSoundState() {
    SwitchSoundState(!muteSound);
    SaveSwitches();
}

void AudioManager::SwitchShakeState() {
    SwitchShakeState(!muteShake);
    SaveSwitches();
}

void AudioManager::SwitchMusicState(bool mute) {
    muteMusic = mute;
    SetMusicState(mute);
    NotifySwitches();
}

void AudioManager::SwitchSoundState(bool mute) {
    muteSound = mute;
    SetSoundState(mute);
    NotifySwitches();
}

void AudioManager::SwitchShakeState(bool mute) {
    muteShake = mute;
    NotifySwitches();
}

void AudioManager::SetMusicState(bool mute) {
    musicAS->SetMute(mute || hostMute);
}

void AudioManager::SetSoundState(bool mute) {
    for (AudioSource* source : soundASs)
        source->SetMute(mute || hostMute);
}

void AudioManager::OnMessageReceived(const Message& msg) {
    const bool mute = msg.State == 0;
    // With the music off, the host may only lift a silence that it began earlier.
    if (msg.Key != SystemDefine::AudioSwitch || (muteMusic && (mute || !hostMute)))
        return;
    hostMute = mute;
    SetMusicState(muteMusic);
    SetSoundState(muteSound);
}

void AudioManager::AddSwitchListener(Owner owner, AudioStateChange listener) {
    onAudioStateChange.Add(owner, listener);
}

void AudioManager::AddSwitchListenerNormal(Owner owner, AudioStateChange listener) {
    onAudioStateChange2.Add(owner, listener);
}

void AudioManager::NotifySwitches() {
    onAudioStateChange.Emit(muteMusic, muteSound, muteShake);
    onAudioStateChange2.Emit(!muteMusic, !muteSound, !muteShake);
}

void AudioManager::SaveSwitches() const {
    PlayerStore::I().ChangeAudioInfo(muteMusic, muteSound, muteShake);
}

// A level's own sounds

void AudioManager::LoadMusicFile(const BundlePtr& bundle) {
    if (!bundle)
        return Debuger::LogWarning("未加载到音乐文件: the bundle with a level's sounds is missing");
    for (const Bundle::Entry& entry : bundle->Entries()) {
        if (entry.kind != Bundle::Kind::Sound)
            continue;
        if (const AudioClipPtr clip = AudioClip::FromBytes(entry.name, entry.bytes)) {
            abAudioList.push_back(ToLower(entry.name));
            audioDic[abAudioList.back()] = clip;
        }
    }
}

void AudioManager::UnloadABAudioClip() {
    for (const std::string& name : std::exchange(abAudioList, {})) {
        const auto unloaded = audioDic.extract(name);
        for (AudioSource* source : GetNode().GetAll<AudioSource>()) {
            if (!unloaded || source->Clip() != unloaded.mapped())
                continue;
            Stop(*source);
            source->SetClip(nullptr);
            if (source == musicAS)
                curBgmName.clear();
        }
    }
}

// Ads

void AudioManager::OnPauseBtnClick() {
    SoundDevice::I().SetVolume(0);
    Debuger::LogC("暂停背景音乐+++");
}

void AudioManager::OnResumeBtnClick() {
    SoundDevice::I().SetVolume(1);
    SafeReset();
    Debuger::LogC("恢复背景音乐+++");
}

void AudioManager::CopyOriginConfig() {
    originCfg = SoundDevice::I().Configuration();
}

void AudioManager::SafeReset() {
    // A second reset would save the stopped sources, and the music would never come back.
    if (!reset.IsRunning())
        reset = StartRoutine(SafeResetRoutine());
}

Routine AudioManager::SafeResetRoutine() {
    SaveAllAudioSourceStates();
    SoundDevice::I().Reset(originCfg);
    co_await Seconds{resetSeconds};
    co_await WaitUntil([this] { return !NeedRecheck; });
    RestoreAllAudioSourceStates();
}

void AudioManager::SaveAllAudioSourceStates() {
    audioSourceStates.clear();
    for (AudioSource* source : Scene::Root().GetAll<AudioSource>()) {
        if (!source->IsPlaying() && !source->IsPaused())
            continue;
        audioSourceStates.push_back({source, source->Clip(), source->IsPaused(), source->Position(), source->Volume(),
                                     source->Loop(), source->Pitch()});
        source->Stop();
    }
}

void AudioManager::RestoreAllAudioSourceStates() {
    for (const AudioSourceState& state : std::exchange(audioSourceStates, {})) {
        AudioSource* source = state.source.Get();
        if (!source || source->IsPlaying())
            continue;
        source->SetClip(state.clip);
        source->SetVolume(state.volume);
        source->SetLoop(state.loop);
        source->SetPitch(state.pitch);
        source->SetPosition(state.time);
        source->Play();
        if (state.isPaused)
            source->Pause();
    }
}

void AudioManager::StopLoopSound(const std::vector<std::string>& loopSoundList) {
    std::erase_if(audioSourceStates, [&](const AudioSourceState& state) {
        return std::ranges::count(loopSoundList, ToLower(state.clip->name)) > 0;
    });
    NeedRecheck = false;
}

AudioManager::AudioSourceState* AudioManager::SavedStateOf(const AudioSource& source) {
    return FindRow(audioSourceStates, &AudioSourceState::source, &source);
}

AudioManager::Activity AudioManager::ActivityOf(const AudioSource& source) {
    if (const AudioSourceState* state = SavedStateOf(source))
        return state->isPaused ? Activity::Paused : Activity::Playing;
    return source.IsPaused() ? Activity::Paused : source.IsPlaying() ? Activity::Playing : Activity::Idle;
}

void AudioManager::SetPaused(AudioSource& source, bool paused) {
    if (AudioSourceState* state = SavedStateOf(source))
        state->isPaused = paused;
    else if (paused)
        source.Pause();
    else
        source.UnPause();
}

void AudioManager::Stop(AudioSource& source) {
    std::erase_if(audioSourceStates, [&](const AudioSourceState& state) { return state.source == &source; });
    source.Stop();
}

// Spares: nothing in the game calls these.
void AudioManager::RemoveSwitchListener(const Owner& owner) {
    onAudioStateChange.Remove(owner);
}

void AudioManager::RemoveSwitchListenerNormal(const Owner& owner) {
    onAudioStateChange2.Remove(owner);
}

} // namespace vistrel
