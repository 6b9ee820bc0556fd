#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/base/Signal.h"
#include "engine/draw/Camera.h"
#include "shell/hub/facade/BigMapMiddlewareUtil.h"

#include <map>

namespace vistrel {
class AudioSource;
}

namespace vistrel::maps {

class MapModuleBase;

// The layers of nodes outside the interface, by which the cameras choose what they show.
struct MapLayer {
    static constexpr int Default = 0;
    static constexpr int TopUI = 1;
    static constexpr int MiniGame = 2;
};

// What every mode draws with.
struct MapModuleConfig {
    Camera* MainCamera = nullptr; // shows the layer Default
    Camera* AniCamera = nullptr;  // shows TopUI, and stays at the origin
    Node* Root = nullptr;         // of the maps' scenes
    Node* UIRoot = nullptr;       // fills the screen, in front of the modes' panels and behind popups
};

// The shell of the map application, which the menu makes when one of its map panels is first shown. It holds the
// cameras, the roots and the sound, keeps the time, and makes each mode when it is first asked for.
class AppStart : public Component, public IMapApplication {
public:
    using ListAction = std::function<void(Node& list)>;
    using ModuleFactory = std::function<std::unique_ptr<MapModuleBase>()>;

    static constexpr const char* KEY_LISTSHOWHANDTIP = "List_ShowHandTip";

    AppStart();
    ~AppStart() override;

    // Null while the application does not exist.
    static AppStart* Instance();
    // Throws when Instance() is null.
    static AppStart& I();
    // A mode joins the application with this, from RegisterMaps.
    static void AddMode(SubGameType gameType, ModuleFactory factory);

    // Only the first call counts.
    void Init(Node& uiRoot, Node& listRoot, const Action& completeAction);
    void ChangeListRoot(Node& listRoot) { LevelListRoot = listRoot; }
    // Loads the mode's configuration and has it build its list.
    static void PlayGame(SubGameType gameType, ListAction getList);
    static void ShowListUI(SubGameType gameType, bool show);
    static void SkipMapListHandTip();

    // Makes it if need be. Null for a type that is no mode.
    MapModuleBase* GetMapModule(SubGameType gameType);
    // Null also until it has been made.
    static MapModuleBase* FindMapModule(SubGameType gameType);
    // Whether a guide step of some mode keeps the panels' buttons from acting.
    bool AreButtonsLocked() const;

    void Pause() { PauseGame = true; }
    void Resume() { PauseGame = false; }

    // Sounds are looked for in "AudioClip/maps/", then among the game's. Volumes are percentages.
    void PlayBgmAudio(std::string_view name, int volume = 100);
    void PlayEffectAudio(std::string_view name, int volume = 100);
    // The music runs on silently.
    void PauseBgm();
    void ResumeBgm();
    void SetBgmEnable(bool enable);
    void SetSoundEnable(bool enable);
    void StopEffectAudio();

    // The game's text; an empty key gives an empty one.
    static std::string GetI18nContent(std::string_view id);

    MapModuleConfig ModuleConfig;
    Ref<Node> RealUIRoot;    // of the modes' panels; it fills the screen and is not mirrored
    Ref<Node> LevelListRoot; // the menu's panel, between its bars
    bool PauseGame = false;  // holds the ad pacing, and play in the modes that ask
    bool IsShowRootList = true;
    Camera* globalCamera = nullptr;   // the map's, which is drawn first
    std::vector<Camera*> cameraStack; // over it, in this order: see CommonUtils::RegisterCamera

    Signal<> OnUpdate, OnLateUpdate, OnFixedUpdate, OnOneSecondUpdate, OnPause, OnQuit;
    Signal<bool> OnFocus;

    void ShowLevelList(SubGameType gameType, ListAction completeAction) override;
    void ReleaseLevelList(SubGameType gameType, bool releaseRes) override;
    void ShowMapListLayer() override;
    void AppExitTrackEvent() override;
    void ReleaseAll() override;

    void Wake() override;
    void Update() override;
    void LateUpdate() override;

    // Spares: nothing in the game calls these.
    bool IsSoundEnable() const { return _enableSound; }

private:
    AudioClipPtr Clip(std::string_view name);

    std::map<SubGameType, std::unique_ptr<MapModuleBase>> Dic_MapModule;
    Ref<Node> screen; // holds RealUIRoot and UIRoot
    bool IsInit = false;
    float time = 0;
    float fixedTime = 0;

    AudioSource* m_BgmAudioSource = nullptr;
    std::vector<AudioSource*> effectSources;
    std::map<std::string, AudioClipPtr, std::less<>> clips;
    bool _enableBgm = true;
    bool _enableSound = true;
};

} // namespace vistrel::maps
