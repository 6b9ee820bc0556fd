#pragma once

#include "core/base/MMEventManager.h"
#include "engine/base/Signal.h"
#include "shell/ads/IncentiveVideo.h"

namespace vistrel::cases {

// The module's bridge to the rest of the game: windows, ads, boosters and reports, all booked under the detective's
// area and the case that is open.
class DetectiveGameModeMiddleWare : public Single<DetectiveGameModeMiddleWare> {
public:
    enum class GameState { LoadGame = 1, InGame = 2, Exit = 3, LoadListComplete = 4 };
    enum class Finish { Passed = 1, Left = 2, Restarted = 6 };

    static constexpr int GameType = 9;
    static constexpr const char* ModeName = "Detective";
    static constexpr const char* FLAG = "del"; // begins the names of pages and video offers in reports

    static void ChangeGameState(GameState state);
    void SetCurrentLevelID(int levelID, int levelUID);

    // Ads
    void ShowBanner() const;
    static void HideBanner();
    // Without a `pay` of its own it opens the case at the position `subject`, or with no subject fills the hearts.
    static void ShowIncentiveVideo(std::string_view videoId, VideoReward reward, std::string subject = {});
    // The completion runs once, with or without an ad. `exit` is a TableADHelper::Exit.
    void ShowInterstitial(Action completeAction, std::string_view pageName, int exit) const;
    void PurchaseTakeoutAD(Owner owner, Action purchaseAction) const;

    // Windows
    void ShowPassLevelPackage(Action closeAction) const;
    void ShowTipsFeedBackWindow(std::string tipUID, std::string tipStr) const;
    static void ShowShopWindow();
    static void ReturnToMenu();
    // To the menu's detective panel while the museum is locked.
    static void ReturnToMuseum();

    // Boosters
    static bool IsInfiniteGlass();
    // Grants them and shows the reward window. False, with nothing granted, when the lists differ in length.
    static bool AcquireProp(const std::vector<int>& propIDs, const std::vector<int>& propNums);
    // Spends one. False when there is none.
    static bool UseProp(int propID);

    // Reports
    static void ReportStart();
    void ReportEnd(Finish finish) const;
    void SendChoiceState(bool isRight, int questionOrder, bool usedProp) const;

private:
    int currentLevelID = 0; // the position in the list
    int currentUID = 0;     // the resource number
};

using Bridge = DetectiveGameModeMiddleWare;

// How the module tells the menu's panel what it is doing.
struct DetectiveGameStateEvent {
    static void Trigger(Bridge::GameState state) { MMEventManager::TriggerEvent(DetectiveGameStateEvent{state}); }

    Bridge::GameState State{};
};

// What the screens of the module tell each other.
struct GlobalManager : Single<GlobalManager> {
    Signal<> onReturnLogic; // the back key, while a case is open
    Signal<> onLevelComplete;
};

} // namespace vistrel::cases
