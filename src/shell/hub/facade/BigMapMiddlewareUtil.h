#pragma once

#include "core/base/PlAreaID.h"
#include "core/base/PropConfig.h"
#include "core/base/SubGameType.h"
#include "engine/base/Ref.h"
#include "engine/data/Json.h"
#include "shell/hub/facade/FixedAnswers.h"

namespace vistrel {

class Node;
struct ResourceLocation;

enum class AdType { VIDEO, INTERSTITIAL, BANNER, SPLASH, OTHER };
enum class AdResult { COMPLETE, FAIL, REWARD };

// The maps, as far as the rest of the game drives them. The component at their root implements this.
class IMapApplication {
public:
    // For FindLarge, BlackWhite and AI.
    virtual void ShowLevelList(SubGameType gameType, std::function<void(Node& list)> completeAction) = 0;
    virtual void ReleaseLevelList(SubGameType gameType, bool releaseRes) = 0;
    // From a map back to the list.
    virtual void ShowMapListLayer() = 0;
    virtual void AppExitTrackEvent() = 0;
    // Destroys the application.
    virtual void ReleaseAll() = 0;

protected:
    ~IMapApplication() = default;
};

// The facade through which the maps and the second detective game use the rest of the game. It remembers which of
// them runs and on which level, so that their ads and reports are booked to the right area.
class BigMapMiddlewareUtil : public FixedAnswers {
public:
    enum class AbTestOption { A, B, C, D, E, F, G };
    enum class ResState { Success, Failed };
    struct AudioState {
        bool music;
        bool sound;
        bool vibration;
    };

    // The screen, in design units unless said

    static float RealWidth();
    static float RealHeight();
    // With `isOrigin` in pixels, and with all that lies below the banner.
    static float GetBannerHeight(bool isOrigin = false);

    // Entering and leaving. These three throw std::out_of_range for a replay; by then the menu is hidden, or back.

    static void EnterGame(SubGameType gameType);
    static void EnterLevel(SubGameType gameType, std::string sceneID, int pos);
    static void ExitGame(SubGameType gameType);
    static SubGameType CurGameType();
    static PlAreaID GetCurAreaID();

    // The maps. Their root component makes itself known when it wakes; until then the others here do nothing.

    static void SetMapApplication(Owner owner, IMapApplication& application);
    static void ShowLevelList(std::function<void(Node& list)> completeAction, SubGameType gameType);
    static void ReleaseLevelList(SubGameType gameType, bool releaseRes);
    static void ReleaseAll();
    static void OnExitApp();
    // For developers: every map counts as open.
    static bool IsUnlockAllLevel();
    static void SetUnlockAllLevel(bool unlock);

    // Sound: what is on

    static AudioState GetAutioState();
    static void AddSwitchListener(Owner owner, std::function<void(bool music, bool sound, bool vibration)> listener);
    static void DoShake();

    // Texts

    static std::string GetTextStr(std::string_view key);
    static void AddLanguageChangeListener(Owner owner, Action refreshAction);
    static void RefreshText();

    // Boosters. A change adds its number and answers the new count.

    static constexpr int GetGlassPropID = PropID::Glass;
    static constexpr int ScannerPropID = PropID::Scanner;
    static constexpr int TimerPropID = PropID::Timer;
    static void AddPropChangeListener(int propID, Owner owner, Action action);
    static int GetPropNum(int propId);
    static int ChangePropNum(int propId, int num);
    static int GetGlassNum() { return GetPropNum(PropID::Glass); }
    static int ChangeGlassNum(int num);
    static int GetScannerNum() { return GetPropNum(PropID::Scanner); }

    // Purchases. Their actions end with ExitGame.

    static bool HasFreeAD();
    static bool HasInfiniteGlass();
    static void RegistInfiniteGlassPurchaseAction(Owner owner, Action action);
    // Asks the host to sell ad removal.
    static void FreeADBtnOnClick(Owner owner = Owner::None(), Action boughtAction = {});
    static std::string GetPurchaseEvent();

    // The timed offer of magnifiers

    // Seconds until it shows again.
    static float GetLimitTimeADInterval(int showCount);
    static int GetLimitTimeRewardNum(float showTime);

    // Experiments, ads and analytics

    static AbTestOption GetTarAbTestOption(std::string_view abTestKey);
    static int GetAutoInterstitialCd(SubGameType gameType);
    // An interstitial always calls back, shown or not. A video does so only when it has been rewarded. If the owner has
    // gone by then, it still gives its `magnifiers`.
    static void ShowAd(AdType type, Owner owner, std::function<void(AdResult)> callback, std::string_view adID = {},
                       int magnifiers = 0);
    static void HideBanner();
    static void TrackEvent(EventEndPoint endPoint, std::string_view key, Json::Members parameters = {});

    // Windows

    static void PauseBtnOnClick(Owner owner, Action restartAction, Action closeAction, Action continueAction);
    // False when the tap came too soon after another, and nothing opens.
    static bool ShopBtnOnClick(PlAreaID areaId, Owner owner, Action closeAction);

    // The maps' files. Some ship with the game; the table "Configs/OnlineMaps" names the bundles of the others.

    // Inside the call unless it must download; never after StopDownload.
    static void LoadMapRes(const std::string& mapID, Owner owner, std::function<void(ResState)> completeAction);
    // The one that was started last.
    static void StopDownload();
    // From 0 to 1; none while it is not running.
    static std::optional<float> GetDownloadProgress();
    static std::string GetSavedPathName(std::string_view name);
    static std::string GetWebUrlPath(std::string_view name);
    // Between these two, bundles of the web are opened from their saved copies.
    static void TransformAddress();
    static void RestoreAddress();
    static std::string CustomTransform(const ResourceLocation& location);

    // Spares: nothing in the game calls these.
    static bool IsWidthScaler();
    static int GetTopSafeArea() { return 100; }
    static float GetOffsetTop(float offset) { return offset + 300; }
    static float GetOffsetBottom(float offset);
    static void RemoveSwitchListener(const Owner& owner);
    static int ChangeScannerNum(int num) { return ChangePropNum(PropID::Scanner, num); }
    static bool HasAd(AdType type);
    // In pixels.
    static Rect GetSaveArea();
    // Its name.
    static std::string GetFont();
    // The owner's first one.
    static void RemoveLanguageChangeListener(const Owner& owner);
    // All of them.
    static void RemovePropChangeListener();
    // T is one of the types of LoadedAsset. What is loaded so goes with ReleaseAll.
    template <class T>
    static void Load(Owner owner, const std::string& path, std::function<void(T)> complete,
                     std::function<void(const std::string&)> error = {});
};

} // namespace vistrel
