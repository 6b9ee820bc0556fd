#pragma once

#include "core/base/BigNum.h"
#include "core/base/ObjPools.h"
#include "engine/motion/Tween.h"
#include "modes/museum/income/Armatures.h"
#include "modes/museum/income/WalkerRota.h"

namespace vistrel::museum {

class Coin_Particle;
class EventAvatarDisplay;
class FloorVisitorDisplay;
class LevelUpEffect;
class MuseumRect;
class Visitor_Coin;
struct Visitor_FloorInfo;

// Where the coins of the lesson on funds come down.
struct CoinTutorial {
    std::array<Node*, 2> coinCons{};
    float left = 0;
    float right = 0;
};

// The income engine: the balance, the time away, the living scene of every open floor, and the pools that those draw
// on. Coins are paid the moment that they are taken; the page's counter only waits until they have flown there.
class ProfitManager : public Single<ProfitManager>, public Object {
public:
    ProfitManager();
    ~ProfitManager() override;

    // The visit

    // The page hands itself over when it wakes. `viewport` is the part of it in which floors are seen.
    void SetDisplayInfo(MuseumRect& newPage, Node& viewport, Node& coinSlot);
    // Counts the time away and opens the page; after an Unload, behind the loading window.
    void Show();
    // Pays for the time away, once in a visit.
    void ShowOffLineWindow();
    void Update();
    // Whenever the page is left, also before it has opened.
    void StopLoading();
    void HideAllFloor();
    // Lets go of pictures, skeletons and windows.
    void Unload();
    // Forgets the floors' scenes, when the page or the saves that they came from are gone.
    void ClearFloors();
    bool IsUnloadAssets() const { return unloadAssets; }
    void RefreshProfitSaveData(bool stamp);

    Ref<MuseumRect> page;
    bool CanUpdate = false;
    float SpeedAdd = 1; // of the visitors

    // Coins

    static BigNum GetUserProfit();
    void AddCoin(BigNum amount);
    void SetProfit(BigNum value);
    // Never below zero.
    void ReduceCoin(BigNum amount);
    // The counter leaves out that much of the balance for as long as the owner lives; 0 ends that.
    void HoldBack(Owner owner, BigNum amount);
    void RefreshCounter();
    // For show: a coin flies from that point of the world to the counter, which holds back the amount meanwhile.
    void FlyCoin(Vec2 start, BigNum amount, Action onLanded = {});
    // The same with a handful of coins from around that point, in front of all windows.
    void ShowerCoins(BigNum amount, Vec2 origin = {}, Action onLanded = {});
    // Pays for a coin that has left the income record, and saves both together.
    void TakeCoin(Visitor_Coin& coin, BigNum amount);
    void UserCanSelectCoin(bool can);

    bool CanSelectCoin = true;

    // Income, without the events' bonus

    static BigNum AllFloorsProfitWithTime(double seconds);
    // The sums of the floors' chances of a star (x) and of their guards against thieves (y).
    static Vec2 EventBuff();
    void ChangeAllFloorEventRate();

    // Floors and their figures

    void AddShowFloor(const Visitor_FloorInfo& info);
    // Null for a floor that is not open.
    FloorVisitorDisplay* FindFloor(int floorID) const;
    bool IsInView(const Node& node) const;

    // Gives a new figure its root and its button.
    void SpawnEventAvatarDisplay(EventAvatarDisplay& figure);
    // Sends it over another floor than the last one, and answers that floor's id. When no floor will do, the event
    // ends at once, and the answer is -1.
    int EventAvatarShow(EventAvatarDisplay& figure, std::function<void(bool clicked)> onEnd);

    WalkerRota petRota{2};
    WalkerRota avatar2Rota{3};

    // Lessons

    void TutorialBegin() { IsTutorial = true; }
    void TutorialEnd() { IsTutorial = false; }
    void BrustCoin(const CoinTutorial& place);

    bool IsTutorial = false;
    bool TutorialCanSelCoin = false; // a sweep leaves the scrolling alone
    bool AvatarTutorial = false;     // the next patrol begins early
    bool tutSecectCoin = false;      // a coin has come or was taken
    int showerCoins = 0;             // that are left to take of the last shower
    Ref<Node> tutorialCoinTran;

    // Pools

    Visitor_Coin& PopCoin(Node& parent);
    void PushCoin(Visitor_Coin& coin);
    LevelUpEffect& PopLvUpEffect(Node& parent);
    void PushLvUpEffect(LevelUpEffect& effect);
    // The speed for a level-up effect that begins now: slow for the first of a run, then quicker.
    float BeginEffect();
    void ResetEffect();

    Ref<Node> tempParent; // hidden: what is idle waits here
    ArmaturePool floorArmatures{"museum/effects", 5};
    ArmaturePool visitorArmatures{"museum/visitors", 5};
    ArmaturePool avatarArmatures{"museum/staff", 1};
    ArmaturePool eventAvatarArmatures{"museum/guests", 1};
    ArmaturePool petArmatures{"museum/pets", 5};

    // Spares: nothing in the game calls these.
    static BigNum FloorMaxSp();
    void RemoveShowFloor(int floorID);
    void HideFloor(int floorID);

private:
    struct Pools;

    void CalculateOffline();
    void Load();
    void Open();
    void FlyCoinTo(Node& slot, Vec2 start, BigNum amount, Action onLanded);
    void SendStrollers();
    std::vector<int> FloorIDs() const;

    Ref<Node> UDAnchors;
    Ref<Node> CoinSolt;
    Ref<Node> showerSlot; // lies over it
    std::unique_ptr<Pools> pools;
    std::map<int, std::unique_ptr<FloorVisitorDisplay>> allFloorProfits;
    std::vector<std::pair<Owner, BigNum>> heldBack;
    Tween loading;
    bool unloadAssets = true;
    float timmer = 0;
    double nextCoinSound = 0;
    std::optional<double> effectsBegan;
    int lastFloorIndex = -1;

    bool isFrist = true; // the time away is still to be paid
    bool updateOffline = false;
    BigNum offLineProfit;
    double offLineTS = 0;
};

} // namespace vistrel::museum
