#pragma once

#include "core/base/MMEventManager.h"
#include "core/base/PlAreaID.h"
#include "core/base/PopupGate.h"
#include "core/config/HostRecords.h"
#include "engine/base/Signal.h"
#include "engine/motion/Routine.h"
#include "engine/scene/Node.h"
#include "host/GameEntrance.h"
#include "shell/windows/WindowData.h"

#include <map>

namespace vistrel {

class BaseGameWindow;
class Camera;
class FailTip;
class UIFloorTutorialFirstWindow;
class UITutorialWindow;
class UIWindowBase;
struct LogEntry;
struct PropChangeEvent;
struct SystemLanguageExtend;

enum class NativeADType { SucessWindow, GoalWindow, DelWindow };

// The places in the start-up sequence at which the gift codes, the account and the ranking get ready.
enum class StartStep { Conversion, Account, Rank };

// The hub. The host starts the game through it, it keeps the click gate, the clock and the back key going, and it
// offers the small services that many windows share. It is defined in the GameCenterController.*.cpp files.
class GameCenterController : public AbsGameEntrance, public MMEventListener<PropChangeEvent> {
public:
    static constexpr int timerAddtionTime = 60;
    static constexpr int unlockStarCount = 24;
    static constexpr Vec2 LockPuzzleContainerSize{960, 720};
    static constexpr const char* GameVersion = "0914";
    static constexpr const char* originFont = "Main";
    static constexpr const char* thaiFont = "Thai";

    // Made when there is none.
    static GameCenterController& I();
    // Null when there is none: for code that runs while the game ends.
    static GameCenterController* Find() { return instance.Get(); }

    // Start and frame

    using AbsGameEntrance::StartGame;
    void StartGame(const std::optional<GameInfo>& info) override;
    Signal<StartStep> onStartStep;
    // The main menu has been asked to show.
    bool StartGameOver = false;

    // True at most once in the interval of the ClickGate.
    bool CanClickBtn();
    void CheckClickCooldown(float addTime);

    // Who holds one of them blocks the back key.
    PopupGate CanPopWindow;
    PopupGate CanPopWindowTwo;
    // False while a map or a detective game runs in the menu's place: `returnLogicAction` then gets the menu's back
    // key, unless a panel is open there.
    bool IsInMainGame = true;
    OwnedAction returnLogicAction;

    // The maps hang their world under the root. The main camera, which is switched off until a mode needs one, sees
    // what the interface sees.
    Ref<Node> m_BigMapRoot;
    Ref<Camera> m_MainCamera;

    // Ways back and on. A return hides every window first, and calls off a next level that is on its way.

    void ReturnToMenuWindow();
    void ReturnToMenuWindow_Delay(float delay);
    // Of LastChapterID.
    void ReturnToChapterWindow();
    void ReturnToFestivalWindow(int modeType);
    int LastChapterID = -1;
    // Set and cleared by the level window itself.
    Ref<BaseGameWindow> InGameWindow;

    // Language

    // Saves and applies it.
    void ChangeLanguaue(SystemLanguageExtend language);

    // Shop and ads

    void ShowShopWindow(const ShowWindowData& data);
    // Has the sale offers, wherever they are shown, look whether a sale still runs.
    void SalePackageCheck() const { onSalePackageCheck.Emit(); }
    Signal<> onSalePackageCheck;
    // In the list that is open (see IAdLockedList), and in the saves.
    void UnlockAllADLevel();
    int GetStarCount() const;
    bool CanSendAD() const;

    // The placements of native ads, from the settings. Result windows use the second.
    static std::string NativeADID_1();
    static std::string NativeADID_2();
    void ShowNativeAd(const std::string& id, int sceneID, int px);
    void HideNativeAd(const std::string& id);

    // Changes of the boosters

    // For one booster, or for anyProp. A listener of the magnifier also hears of the scanner.
    static constexpr int anyProp = 99;
    void AddPropChangeListener(PlAreaID areaID, int id, Owner owner, Action action);
    void RemovePropChangeListener(PlAreaID areaID);
    // For every change. An owner has one such action.
    void AddPropChangeListener(Owner owner, Action action);
    void RemovePropChangeListener(const Owner& owner);

    // Pop-ups that are made on first use from the template of their name, under the top root, and again after they
    // were destroyed. These are templates only so that the hub needs no header of theirs: call them without a type.

    template <class T = UITutorialWindow> T& GetTutorialWindow() { return Popup("UITutorialWindow").GetOrAdd<T>(); }
    template <class T = UIFloorTutorialFirstWindow> T& GetMuseumTutorialWindow() {
        return Popup("UIFloorTutorialFirstWindow").GetOrAdd<T>();
    }
    // Null when it is not made.
    template <class T = UITutorialWindow> T* TutorialWindow() const { return FindPopup<T>("UITutorialWindow"); }
    template <class T = UIFloorTutorialFirstWindow> T* MuseumTutorialWindow() const {
        return FindPopup<T>("UIFloorTutorialFirstWindow");
    }
    template <class T = FailTip> void ShowFailTip(Vec2 screenPixel, Node* targetParent) {
        Popup("FailTip").GetOrAdd<T>().Show(screenPixel, targetParent);
    }
    template <class T = FailTip> void ShowFailTip_5s(Vec2 screenPixel, Node* targetParent) {
        Popup("FailTip_5s").GetOrAdd<T>().Show(screenPixel, targetParent);
    }

    // Memory

    // A level window of that area opens: lets go of the maps, unless it belongs to them.
    void ReleaseOtherMode(PlAreaID areaID);
    // Hands free memory back to the system.
    static void ForceGC();
    static void ForceClearUnUseAsset();

    // What the host has said, and what the menu keeps here

    std::string UserId;
    int returnSwitchIndex = 0;
    bool IsNormalReturn() const { return returnSwitchIndex == 0; }
    SettingState settingState;
    bool SdkXInitOver = false;
    bool needRecheck = false; // the next check of the modes also looks at those that are open
    bool FobidCheckIn = false;

    void Wake() override;
    void Update() override;
    void OnMMEvent(const PropChangeEvent& event) override;

    // Spares: nothing in the game calls these.

    // Destroys the level window, and shows it anew with that data after a loading screen with that picture.
    void EnterNextLevel(UIWindowBase* window, int index, ShowWindowData data);
    // When the online parameters, chance and the cool-down allow it.
    bool ShowTypeNativeAd(NativeADType type, int px);
    // When true, the cool-down of `cd` seconds begins anew.
    bool CanShowNativeAD(std::string_view key, int cd);

private:
    void StartManagers();
    void ApplySavedLanguage();
    Routine ShowMenu();
    void OpenMenu();
    void LogMessageCallback(const LogEntry& entry);
    void OnBackKey();
    bool IsPlayCovered() const;
    void ReturnToList(WindowID id, WindowContext context);
    void ClearScreen();
    void OpenPopupGates();

    Node& Popup(std::string_view name);
    Node* FindPopupNode(std::string_view name) const;
    template <class T> T* FindPopup(std::string_view name) const {
        const Node* node = FindPopupNode(name);
        return node ? node->Get<T>() : nullptr;
    }

    static inline Ref<GameCenterController> instance;

    float clockTimer = 0;
    std::map<PlAreaID, std::map<int, Signal<>>> areaPropListeners;
    std::map<std::string, Ref<Node>, std::less<>> popups;

    // For the spares.
    Routine LoadNextLevel(WindowID id, int index, ShowWindowData data);

    RoutineHandle nextLevel;
};

} // namespace vistrel
