#pragma once

#include "core/base/OnlineParams.h"
#include "core/base/ZuSingleton.h"
#include "host/MessageCallback.h"
#include "shell/ads/TimedOffers.h"

namespace vistrel {

// The invitation to a test build.
struct IOSTestflightInfo {
    std::string id;
    int showType = 0;
    bool switch_on = false;
    int offset = 0;
    int hour = 0;
    std::string url;
};

// The pacing of the museum's interstitials.
struct MuseumVideoParam {
    bool vaild = false;
    int startLevel = 0;
    int levelInterval = 0;
    int showInterval = 0;
};

// When a result window shows a native ad.
struct NativeADOnlineParam {
    bool valid = true;
    int cd = 30; // in seconds
    double delay = 0.5;
    int probability = 100; // in percent
    bool cover = true;     // the ad is told how high the room for it is
};

struct NativeADOnlineParams {
    NativeADOnlineParam sucessWindow;
    NativeADOnlineParam goalWindow;
    NativeADOnlineParam delWindow;
};

// The values that the host holds for the game and that can be changed from afar. The missing ones are asked for a few
// times after the menu has opened, and the host may push any at any time. A text that cannot be read changes nothing.
class OnlineParaManager : public ZuSingleton<OnlineParaManager>, public IMessageCallback {
public:
    static constexpr const char* OnlineParamSaveHeader = "OnlineParam_";

    void Initialize();

    // Asks and waits. Empty when the host has none.
    static std::string GetParam(const std::string& key);
    // One poll, and whether another is needed.
    void GetOnlinePara();
    bool CheckNeedOnlinePara() const;

    // Each runs when its parameter arrives, and replaces the action before it.
    void RegisterQuestionnaire(Owner owner, Action action);
    void RegisterTurnTable(Owner owner, Action action);
    void RegisterIOSTestflight(Owner owner, Action action);
    void RegisterBannedListAction(Owner owner, Action action);
    void RemoveBanndedListAction() { bannedListAction = {}; }

    void GetSavedBannedList();

    // None until they arrive. The tables of the timed offers go to OfferTables.
    std::optional<QuestionnaireInfo> questionnaireInfo;
    std::optional<TurnTableInfo> turnTableInfo;
    std::optional<IOSTestflightInfo> iosTestflightInfo;
    std::optional<MuseumVideoParam> museumVideoParam;
    std::optional<BannedList> bannedList;
    bool getOnlineBannedList = true; // it is still awaited

    std::vector<NotifyParam> notifyParam;
    NativeADOnlineParams nativeADparams;
    std::string QQqun; // the number of the players' group
    int BigMapAutoCd = 120;
    int HalloweenUnlockCondition = 3;
    int DelUnlockCondition = -1;              // not yet known
    std::vector<std::string> decodeIndexList; // the heads of the decode levels that are not banned

    void OnMessageReceived(const Message& msg) override;
    void Update() override;

    // Spares: nothing in the game calls these.
    void InitDecodeIndexList();
    static void SaveOnlineParam(std::string_view key, std::string_view value);
    static std::string GetLocalOnlineParam(std::string_view key);
    // Asks the host to push it.
    static void GetOnlineParamter(const std::string& key);
    // Takes these levels off the list of decode levels.
    void SetDecodeIndesList(const std::vector<int>& bannedIDs);

private:
    void FetchDelUnlockCondition();
    void Apply(std::string_view key, const std::string& text);
    // False when the text is not the key's record.
    bool Accept(std::string_view key, const std::string& text);
    bool AcceptBannedList(const std::string& text);
    bool IsDelUnlockConditionKnown() const;
    void GetNotifyDatga();

    Action questionnaireAction;
    Action turnTableAction;
    Action iosTestflightAction;
    Action bannedListAction;

    int pollsLeft = 0;
    float sinceLastPoll = 0;
};

} // namespace vistrel
