#pragma once

#include "modes/museum/MuseumCommon.h"
#include "modes/museum/floors/Walkers.h"
#include "modes/museum/income/Coins.h"

#include <list>

namespace vistrel::museum {

// A stand, as its visitors see it.
struct Visitor_ArtPlatInfo {
    static constexpr int frame = 0;
    static constexpr int table = 1;

    int id = 0;
    int seat = frame;
    BigNum profit;                 // a second, before any bonus
    std::array<float, 2> sitPos{}; // left and right of it
};

// What a floor's row tells its scene. The nodes are the row's, which outlives the scene.
struct Visitor_FloorInfo {
    // Two lines lead to the tables and two to the frames. Pets have one of their own, before the coins.
    enum Line { TableLines = 0, FrameLines = 2, StrollLine = 4, ThiefLine = 5, PetLine = 6, LineCount };

    int id = 0;
    int avatarID = -1;
    float popularity = 0;
    float star = 0;
    float thief = 0;
    float thingBuff = 0;
    float avaProfitBuff = 0;
    Node* row = nullptr;
    std::vector<Node*> lines;
    std::array<Node*, 2> coinContent{}; // by `seat`
    std::vector<Node*> avatarLines;
    std::vector<Vec2> avatarAnchors;
    std::vector<Visitor_ArtPlatInfo> artPlats;       // the stands with an exhibit
    std::vector<Visitor_ArtPlatInfo> artPlatsUnlock; // all that are open
    Action avatarClickCall;
};

// The life on one floor: visitors and their coins, the supervisor, strollers, and the figure of an event. Out of view
// everybody walks on, without a skeleton.
class FloorVisitorDisplay : public Object {
public:
    // With `eventRateChanged`, or when a speed or a bonus differs from the saved one, stands settle their income.
    void UpdateVisitorDisplay(const Visitor_FloorInfo& floorInfo, bool eventRateChanged);
    void ChangeEventRate() { SettleSeats(true); }
    void Update();
    void Show();
    void Hide();
    // Whether coins stop a finger.
    void CtrlCoinRay(bool on);

    const Node& Row() const { return *thisFloorInfo.row; }
    bool HasTable() const { return !Tables().empty(); }
    int VisitorCount() const { return static_cast<int>(visitors.size()); }

    // Nobody sets out on a floor without a table.
    void ShowPet(int petID);
    void ShowAvatar2(int staffID);
    // `side` is 1 from the right and -1 from the left. A thief needs a table.
    void EventShow(EventAvatarDisplay& figure, int side, std::function<void(bool clicked)> onEnd);

private:
    // The places for coins before one stand.
    struct CoinSlots {
        std::array<Vec2, MuseumCommon::COIN_MAX> curPos;
        std::deque<int> free;
    };

    FloorProfitData& Saved() const;
    void SettleSeats(bool all);
    void SpawnVisitor();
    void StepVisitors();
    void DressVisitor(VisitorDisplay& visitor);
    void DressAll();

    // FloorVisitorDisplay.Coins.cpp
    void SpawnOfflineCoin(const Visitor_ArtPlatInfo& stand);
    void SpawnCoin(int artID, Vec2 fromWorld);
    Visitor_Coin& AddSeatCoin(const Visitor_ArtPlatInfo& stand, int slot);
    void SpawnEventCoinDisplay();
    void EventBrustCoin(const EventAvatarDisplay& figure);
    Visitor_Coin& AddEventCoin(Node& parent, BigNum value, Vec2 place);
    void OnCoinSelected(CollectKind kind);
    void CollectAt(Rect worldRect);

    // FloorVisitorDisplay.Figures.cpp
    std::vector<Visitor_ArtPlatInfo> Tables() const;
    void SetUpSupervisor();
    void DressSupervisor();
    void BeginStroll(Stroller& stroller, int id, Stroller::Looks looks, float speed, float restSeconds);
    void DressStroller(Stroller& stroller);
    void StepFigures();
    void EventAvatarCall(bool clicked);
    void OnRichManTapped(EventAvatarDisplay& figure);

    Visitor_FloorInfo thisFloorInfo;
    bool Showing = false;

    std::list<VisitorDisplay> visitors; // those on the floor
    std::set<int> visitorConfigIDs;
    float timmer = 10; // the first one need not be waited for
    int randomFirst = -1;
    bool isTutorialOnce = false;

    std::map<int, CoinSlots> artCoins;
    int event_coin_index = 0;
    int event_side_index = 0;
    bool IsSelectingCoin = false;

    std::unique_ptr<AvatarDisplay> avatarDisplay;
    Stroller petDisplay;
    Stroller avatar2Display;
    Ref<EventAvatarDisplay> eventAvatarDisplay;
    Skin eventArmature;
    std::function<void(bool)> eventFloorCall;
};

} // namespace vistrel::museum
