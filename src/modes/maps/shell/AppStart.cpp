#include "modes/maps/shell/AppStart.h"

#include "core/base/KeyValueUtils.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Time.h"
#include "engine/data/Files.h"
#include "engine/draw/Screen.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/EventTrackDef.h"
#include "modes/maps/shell/LuaMgr.h"
#include "modes/maps/shell/MainThreadActionQueue.h"
#include "modes/maps/shell/MapModuleBase.h"
#include "modes/maps/shell/UIBase1.h"

namespace vistrel::maps {
namespace {

constexpr float fixedStepSeconds = 0.02f;
constexpr size_t mostEffectsAtOnce = 8;

struct Registry : Single<Registry> {
    Ref<AppStart> instance;
    std::map<SubGameType, AppStart::ModuleFactory> factories;
};

Node& AddFilling(Node& parent, std::string name) {
    Node& node = parent.AddChild(std::move(name));
    node.Stretch();
    return node;
}

} // namespace

AppStart::AppStart() = default;

AppStart::~AppStart() = default;

AppStart* AppStart::Instance() {
    return Registry::I().instance.Get();
}

AppStart& AppStart::I() {
    return *Registry::I().instance;
}

void AppStart::AddMode(SubGameType gameType, ModuleFactory factory) {
    Registry::I().factories[gameType] = std::move(factory);
}

void AppStart::Wake() {
    Registry::I().instance = this;
    BigMapMiddlewareUtil::SetMapApplication(this, *this);
    const Node& game = *GetNode().Parent();
    ModuleConfig = {game.Child<Camera>("MainCamera"), game.Child<Camera>("AniCamera"), game.Child("Root")};
    m_BgmAudioSource = &GetNode().Add<AudioSource>();
    m_BgmAudioSource->SetLoop(true);
    Screen::I().onFocus.Add(this, [this](bool focused) {
        OnFocus.Emit(focused);
        Invoke(LuaMgr::I().luaOnApplicationFocus, focused);
        OnPause.Emit();
        Invoke(LuaMgr::I().luaOnApplicationPause);
    });
}

void AppStart::Init(Node& uiRoot, Node& listRoot, const Action& completeAction) {
    if (std::exchange(IsInit, true))
        return;
    screen = AddFilling(uiRoot, "Maps");
    RealUIRoot = AddFilling(*screen, "Panels");
    ModuleConfig.UIRoot = &AddFilling(*screen, "Overlay");
    LevelListRoot = listRoot;
    Input::I().multiTouch = true;
    files::MakeFolder(PathUtils::SandBoxDataPath());
    Invoke(completeAction);
    const BigMapMiddlewareUtil::AudioState switches = BigMapMiddlewareUtil::GetAutioState();
    SetSoundEnable(switches.sound);
    SetBgmEnable(switches.music);
    BigMapMiddlewareUtil::AddSwitchListener(this, [this](bool music, bool sound, bool) {
        SetSoundEnable(sound);
        SetBgmEnable(music);
        if (IsShowRootList) // the game's own music plays there
            PauseBgm();
    });
}

void AppStart::ReleaseAll() {
    for (const auto& [type, module] : Dic_MapModule) {
        if (module->GetIsInMap())
            module->EndPlay();
        module->ReleaseMapList(true);
    }
    Dic_MapModule.clear();
    if (screen)
        screen->DestroyNow();
    GetNode().Parent()->DestroyNow();
    Registry::I().instance = nullptr;
}

void AppStart::Update() {
    time += Time::UnscaledDelta();
    if (time >= 1) {
        time = 0;
        OnOneSecondUpdate.Emit();
        Invoke(LuaMgr::I().luaOneSecondUpdate);
    }
    for (fixedTime += Time::Delta(); fixedTime >= fixedStepSeconds; fixedTime -= fixedStepSeconds) {
        OnFixedUpdate.Emit();
        Invoke(LuaMgr::I().luaFixedUpdate, fixedStepSeconds);
    }
    OnUpdate.Emit();
    Invoke(LuaMgr::I().luaUpdate, Time::Delta(), Time::UnscaledDelta());
    MainThreadActionQueue::Process();
}

void AppStart::LateUpdate() {
    OnLateUpdate.Emit();
    Invoke(LuaMgr::I().luaLateUpdate);
}

// The modes

MapModuleBase* AppStart::GetMapModule(SubGameType gameType) {
    const auto& factories = Registry::I().factories;
    if (!Dic_MapModule.contains(gameType) && factories.contains(gameType))
        Dic_MapModule.emplace(gameType, factories.at(gameType)());
    return FindMapModule(gameType);
}

MapModuleBase* AppStart::FindMapModule(SubGameType gameType) {
    const AppStart* app = Instance();
    return app && app->Dic_MapModule.contains(gameType) ? app->Dic_MapModule.at(gameType).get() : nullptr;
}

bool AppStart::AreButtonsLocked() const {
    return std::ranges::any_of(Dic_MapModule, [](const auto& entry) { return entry.second->AreButtonsLocked(); });
}

void AppStart::PlayGame(SubGameType gameType, ListAction getList) {
    if (MapModuleBase* module = I().GetMapModule(gameType))
        module->LoadAllConfig([gameType, getList] {
            BigMapMiddlewareUtil::ShowLevelList([getList](Node& list) { Invoke(getList, list); }, gameType);
        });
}

void AppStart::ShowListUI(SubGameType gameType, bool show) {
    const MapModuleBase* module = FindMapModule(gameType);
    if (UIBase1* list = module ? module->GetUI(MapModuleBase::UIType::List) : nullptr)
        list->Show(show);
}

void AppStart::ShowLevelList(SubGameType gameType, ListAction completeAction) {
    if (MapModuleBase* module = GetMapModule(gameType))
        module->LoadListUI(std::move(completeAction));
}

void AppStart::ReleaseLevelList(SubGameType gameType, bool releaseRes) {
    if (MapModuleBase* module = FindMapModule(gameType))
        module->ReleaseMapList(releaseRes);
}

void AppStart::ShowMapListLayer() {
    if (MapModuleBase* module = FindMapModule(SubGameType::FindLarge); module && module->GetIsInMap())
        module->ShowMapListLayer();
}

void AppStart::AppExitTrackEvent() {
    EventTrackDef::AppExitTrackEvent();
    OnQuit.Emit();
    Invoke(LuaMgr::I().luaOnApplicationQuit);
}

void AppStart::SkipMapListHandTip() {
    KeyValueUtils::SetInt(KEY_LISTSHOWHANDTIP, 1);
}

std::string AppStart::GetI18nContent(std::string_view id) {
    return id.empty() ? std::string() : BigMapMiddlewareUtil::GetTextStr(id);
}

// Sound

// A miss is remembered too.
AudioClipPtr AppStart::Clip(std::string_view name) {
    const auto [entry, isNew] = clips.try_emplace(std::string(name));
    for (const char* folder : {"AudioClip/maps/", "AudioClip/"})
        if (isNew && !entry->second)
            entry->second = AudioClip::Load(Concat(folder, name));
    return entry->second;
}

void AppStart::PlayBgmAudio(std::string_view name, int volume) {
    if (name.empty())
        return;
    m_BgmAudioSource->SetClip(Clip(name));
    m_BgmAudioSource->SetVolume(_enableBgm ? volume / 100.f : 0);
    m_BgmAudioSource->Play();
}

void AppStart::PlayEffectAudio(std::string_view name, int volume) {
    if (name.empty() || !_enableSound)
        return;
    // The sources stand in the order of their last use, so the oldest sound gives way.
    auto source = std::ranges::find_if_not(effectSources, &AudioSource::IsPlaying);
    if (source == effectSources.end())
        source = effectSources.size() < mostEffectsAtOnce ? effectSources.insert(source, &GetNode().Add<AudioSource>())
                                                          : effectSources.begin();
    std::rotate(source, source + 1, effectSources.end());
    effectSources.back()->SetClip(Clip(name));
    effectSources.back()->SetVolume(volume / 100.f);
    effectSources.back()->Play();
}

void AppStart::PauseBgm() {
    m_BgmAudioSource->SetVolume(0);
}

void AppStart::ResumeBgm() {
    m_BgmAudioSource->SetVolume(_enableBgm ? 1 : 0);
}

void AppStart::SetBgmEnable(bool enable) {
    _enableBgm = enable;
    ResumeBgm();
}

void AppStart::SetSoundEnable(bool enable) {
    _enableSound = enable;
    if (!enable)
        StopEffectAudio();
}

void AppStart::StopEffectAudio() {
    for (AudioSource* source : effectSources)
        source->Stop();
}

} // namespace vistrel::maps
