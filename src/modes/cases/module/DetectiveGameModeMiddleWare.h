#pragma once

#include "core/base/Events.h"
#include "modes/cases/module/ListenerList.h"
#include "shell/ads/IncentiveVideo.h"
#include "shell/player/PropsHelper.h"

#include <map>

namespace vistrel::cases {

// The module's bridge to the rest of the game: windows, ads, boosters, the language and reports, all booked under the
// detective's area and the case that is open.
class DetectiveGameModeMiddleWare : public Object,
                                    public Single<DetectiveGameModeMiddleWare>,
                                    public MMEventListener<PropChangeEvent>,
                                    public MMEventListener<LanguageChangeEvent> {
public:
    enum class GameState { LoadGame = 1, InGame = 2, Exit = 3, LoadListComplete = 4 };
    enum class Finish { Passed = 1, Left = 2, Restarted = 6 };

    // Which boosters a listener hears of.
    enum PropKind { Glass = 1, Scanner = 2, AnyProp = 99 };

    static constexpr int GameType = 9;
    static constexpr const char* ModeName = "Detective";
    static constexpr const char* FLAG = "del"; // begins the names of pages and video offers in reports

    DetectiveGameModeMiddleWare();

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
    // Takes -propNum of it, then runs the action. False, with nothing taken, when there is none.
    static bool UseProp(int propID, int propNum, const Action& action = {});

    // An action is known by its address. False when it is there already, or when there is none to detach.
    bool AttachPropChangeListener(PropKind kind, const Action& action, Owner owner);
    bool DetachPropChangeListener(PropKind kind, const Action& action);
    bool AttachLanguageChangeListener(const Action& action, Owner owner);
    bool DetachLanguageChangeListener(const Action& action);
    void OnMMEvent(const PropChangeEvent& event) override;
    void OnMMEvent(const LanguageChangeEvent& event) override;

    // Reports
    static void ReportStart();
    void ReportEnd(Finish finish) const;
    void SendChoiceState(bool isRight, int questionOrder, bool usedProp) const;

private:
    int currentLevelID = 0; // the position in the list
    int currentUID = 0;     // the resource number
    std::map<PropKind, ListenerList<const Action>> _propChangeListenerDict;
    ListenerList<const Action> _languageChangeList;
};

using Bridge = DetectiveGameModeMiddleWare;

// How the module tells the menu's panel what it is doing.
struct DetectiveGameStateEvent {
    static void Trigger(Bridge::GameState state) { MMEventManager::TriggerEvent(DetectiveGameStateEvent{state}); }

    Bridge::GameState State{};
};

} // namespace vistrel::cases
