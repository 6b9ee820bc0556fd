#include "modes/museum/income/ProfitManager.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/base/ABTests.h"
#include "core/config/ConfigurationManager.h"
#include "core/config/MuseumStore.h"
#include "core/time/TimeUtility.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "modes/museum/Contexts.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/events/MuseumEvents.h"
#include "modes/museum/floors/Effects.h"
#include "modes/museum/floors/FloorVisitorDisplay.h"
#include "modes/museum/income/Coins.h"
#include "modes/museum/income/SeatIncome.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/windows/UIMuseumLoadWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/Avatar2Helper.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

constexpr float saveSeconds = 1;
constexpr float loadSeconds = 0.5f;
constexpr float coinSoundSeconds = 1;

MuseumProfitSaveData& Save() {
    return MuseumStore::I().museumProfitSaveData;
}

template <class T> T& PopUnder(ObjPools<T>& pool, Node& parent) {
    T& item = pool.PopOne(parent);
    item.GetNode().SetParent(parent);
    return item;
}

} // namespace

struct ProfitManager::Pools {
    ObjPools<Visitor_Coin> coinPool;
    ObjPools<Coin_Particle> coinParticlePool;
    ObjPools<LevelUpEffect> lvUpPools;
};

ProfitManager::ProfitManager() = default;

ProfitManager::~ProfitManager() = default;

// The visit

void ProfitManager::SetDisplayInfo(MuseumRect& newPage, Node& viewport, Node& coinSlot) {
    ClearFloors();
    page = newPage;
    UDAnchors = viewport;
    CoinSolt = coinSlot;
    tempParent = newPage.GetNode().AddChild("avatarTemp");
    tempParent->SetActive(false);
    const auto model = [this](const char* name) -> Node& { return MuseumResources::Instantiate(name, *tempParent); };
    pools =
        std::make_unique<Pools>(Pools{{model("Coin"), 100}, {model("CoinParticle"), 100}, {model("Effect_lvUp"), 13}});
}

void ProfitManager::Show() {
    CalculateOffline();
    if (std::exchange(unloadAssets, false))
        Load();
    else
        Open();
}

void ProfitManager::Load() {
    CanUpdate = MuseumEvents::I().CanUpdate = false;
    GameCenterController::I().CanPopWindow.Hold(this);
    UICenterMasterManager& windows = UICenterMasterManager::I();
    windows.ShowWindow(WindowID_MuseumLoadWindow);
    const Ref window = windows.GetGameWindowScript<UIMuseumLoadWindow>(WindowID_MuseumLoadWindow);
    const auto showProgress = [window](float share) {
        if (window)
            window->SetProcess(share);
    };
    loading = tween::Value(this, 0.5f, 1, loadSeconds, showProgress).SetEase(Ease::InOutQuint).OnComplete([this] {
        UICenterMasterManager::I().HideWindowDirectly(WindowID_MuseumLoadWindow);
        GameCenterController::I().CanPopWindow.Release(this);
        Open();
    });
}

void ProfitManager::StopLoading() {
    if (!loading.IsActive())
        return;
    loading.Kill();
    UICenterMasterManager::I().HideWindowDirectly(WindowID_MuseumLoadWindow);
    GameCenterController::I().CanPopWindow.Release(this);
}

void ProfitManager::Open() {
    if (!page)
        return;
    CanUpdate = true;
    page->Open();
    MuseumEvents::I().CheckAndUpdateEvent();
}

void ProfitManager::Update() {
    if (!CanUpdate)
        return;
    for (const auto& [id, floor] : allFloorProfits) {
        floor->Update();
        if (!page->GetDecoration())
            IsInView(floor->Row()) ? floor->Show() : floor->Hide();
    }
    SendStrollers();
    if ((timmer += Time::Delta()) >= saveSeconds) {
        timmer = 0;
        RefreshProfitSaveData(updateOffline);
    }
}

void ProfitManager::HideAllFloor() {
    for (const auto& [id, floor] : allFloorProfits)
        floor->Hide();
    RefreshProfitSaveData(updateOffline);
    isFrist = true;
}

void ProfitManager::Unload() {
    StopLoading();
    unloadAssets = true;
    for (const auto& [id, floor] : allFloorProfits)
        floor->Hide();
    for (ArmaturePool* pool :
         {&floorArmatures, &visitorArmatures, &avatarArmatures, &eventAvatarArmatures, &petArmatures})
        pool->Clear();
    MuseumResources::I().UnloadAll();
    UICenterMasterManager& windows = UICenterMasterManager::I();
    for (int id = static_cast<int>(WindowID_MuseumTip); id <= static_cast<int>(WindowID_MuseumStarRequiteWindow); ++id)
        if (windows.GetGameWindow(static_cast<WindowID>(id)))
            windows.DestroyWindow(static_cast<WindowID>(id));
}

void ProfitManager::ClearFloors() {
    allFloorProfits.clear();
    petRota.Clear();
    avatar2Rota.Clear();
}

void ProfitManager::RefreshProfitSaveData(bool stamp) {
    if (stamp)
        MuseumCommon::StampDate(Save().offlineDT);
    MuseumStore::I().WriteMuseumProfitSaveData();
}

// The time away

void ProfitManager::CalculateOffline() {
    if (!isFrist)
        return;
    const int64_t left = MuseumCommon::ReadDate(Save().offlineDT);
    offLineTS = TimeUtility::TickCount() - left;
    const double paidSeconds = std::min<double>(offLineTS, MuseumCommon::OFFLINE_HOUR * DateTime::secondsPerHour);
    offLineProfit = AllFloorsProfitWithTime(paidSeconds) * MuseumCommon::OFFLINE_RATE;
    for (auto& [floorID, floor] : Save().floorProfitDatas)
        for (auto& [id, seat] : floor.seatProfitDatas) {
            // What it had earned since its last coin, when the page was left, lapses.
            MuseumCommon::StampDate(seat.dt);
        }
    updateOffline = true;
}

// The coins and the new date are saved together, so whatever becomes of the window, they are paid once.
void ProfitManager::ShowOffLineWindow() {
    if (std::exchange(isFrist, false)) {
        AddCoin(offLineProfit);
        RefreshProfitSaveData(true);
        if (offLineTS > MuseumCommon::OFFLINE_TS_LIMIT)
            return UICenterMasterManager::I().ShowWindow(
                WindowID_MuseumOfflineProfitInfo,
                OfflineProfitContextData{.value = offLineProfit, .timeSpan = offLineTS});
    }
    page->CheckShowUIMuseumGroupTipWindow();
}

// Coins

BigNum ProfitManager::GetUserProfit() {
    return PropsHelper::GetProp_MuseumCoin();
}

void ProfitManager::AddCoin(BigNum amount) {
    PropsHelper::AddProp_MuseumCoin(amount);
    RefreshCounter();
}

void ProfitManager::SetProfit(BigNum value) {
    PropsHelper::AddProp_MuseumCoin(value, true);
    RefreshCounter();
}

void ProfitManager::ReduceCoin(BigNum amount) {
    if (amount > GetUserProfit())
        return SetProfit(0);
    PropsHelper::RemoveProp_MuseumCoin(amount);
    RefreshCounter();
}

void ProfitManager::HoldBack(Owner owner, BigNum amount) {
    std::erase_if(heldBack, [&](const auto& held) { return held.first == owner || !held.first.IsAlive(); });
    if (amount != 0)
        heldBack.emplace_back(std::move(owner), amount);
    RefreshCounter();
}

void ProfitManager::RefreshCounter() {
    BigNum shown = GetUserProfit();
    for (const auto& [owner, amount] : heldBack)
        if (owner.IsAlive())
            shown -= std::min(shown, amount);
    if (page)
        page->SetMuseumGold(shown);
}

void ProfitManager::FlyCoin(Vec2 start, BigNum amount, Action onLanded) {
    if (!CoinSolt)
        return Invoke(onLanded);
    FlyCoinTo(*CoinSolt, start, amount, std::move(onLanded));
}

void ProfitManager::ShowerCoins(BigNum amount, Vec2 origin, Action onLanded) {
    constexpr int coin_Num = 10;
    if (!CoinSolt)
        return Invoke(onLanded);
    if (!showerSlot)
        showerSlot = UICenterMasterManager::I().UITopWidowRoot().AddChild("CoinShower");
    showerSlot->SetWorldPosition(CoinSolt->WorldPosition());
    FlyCoinTo(*showerSlot, origin + Random::InsideUnitCircle(), amount, std::move(onLanded));
    for (int i = 1; i < coin_Num; ++i)
        FlyCoinTo(*showerSlot, origin + Random::InsideUnitCircle(), 0, {});
}

void ProfitManager::FlyCoinTo(Node& slot, Vec2 start, BigNum amount, Action onLanded) {
    Coin_Particle& particle = PopUnder(pools->coinParticlePool, slot);
    HoldBack(particle, amount);
    particle.Play(start, [this, &particle, onLanded] {
        HoldBack(particle, 0);
        if (Time::Now() >= nextCoinSound) {
            nextCoinSound = Time::Now() + coinSoundSeconds;
            AudioManager::I().PlaySound(AudioName::museum_coin);
        }
        particle.GetNode().SetParent(*tempParent);
        pools->coinParticlePool.PushOne(particle);
        Invoke(onLanded);
    });
}

void ProfitManager::TakeCoin(Visitor_Coin& coin, BigNum amount) {
    AddCoin(amount);
    RefreshProfitSaveData(updateOffline);
    FlyCoin(coin.Btn().GetNode().WorldPosition(), amount);
    PushCoin(coin);
}

void ProfitManager::UserCanSelectCoin(bool can) {
    CanSelectCoin = can;
    for (const auto& [id, floor] : allFloorProfits)
        floor->CtrlCoinRay(can);
}

void ProfitManager::BrustCoin(const CoinTutorial& place) {
    constexpr int perRow = 10;
    constexpr int tutCoinNum = 25;
    const int count = perRow * static_cast<int>(place.coinCons.size());
    tutorialCoinTran = place.coinCons[0];
    showerCoins = count;
    for (int k = 0; k < count; ++k) {
        const float share =
            1.f * (k % perRow) / perRow + Random::Range(-MuseumCommon::COIN_FLOW_OFFX, MuseumCommon::COIN_FLOW_OFFX);
        const Vec2 target{Lerp(place.left, place.right, share), Random::Range(0.f, MuseumCommon::COIN_RANDOM_Y)};
        Visitor_Coin& coin = PopCoin(*place.coinCons[k / perRow]);
        coin.CoinTutorial(target + Vec2{0, Screen::I().CanvasSize().y}, target);
        coin.Btn().SelectAction = [this, &coin](CollectKind) {
            --showerCoins;
            AudioManager::I().PlaySound(AudioName::museum_coin_sel);
            TakeCoin(coin, tutCoinNum);
        };
    }
}

// Income

BigNum ProfitManager::AllFloorsProfitWithTime(double seconds) {
    BigNum sum;
    for (const auto& [id, floor] : Save().floorProfitDatas)
        sum += FloorProfitWithTime(floor, seconds);
    return sum;
}

Vec2 ProfitManager::EventBuff() {
    Vec2 sums;
    for (const auto& [id, floor] : Save().floorProfitDatas)
        sums += {static_cast<float>(floor.star), static_cast<float>(floor.thief)};
    return sums;
}

void ProfitManager::ChangeAllFloorEventRate() {
    for (const auto& [id, floor] : allFloorProfits)
        floor->ChangeEventRate();
}

// Floors and their figures

void ProfitManager::AddShowFloor(const Visitor_FloorInfo& info) {
    page->SetMuseumProductAll();
    std::unique_ptr<FloorVisitorDisplay>& floor = allFloorProfits[info.id];
    if (!floor)
        floor = std::make_unique<FloorVisitorDisplay>();
    floor->UpdateVisitorDisplay(info, false);
    floor->CtrlCoinRay(CanSelectCoin);
}

FloorVisitorDisplay* ProfitManager::FindFloor(int floorID) const {
    const auto found = allFloorProfits.find(floorID);
    return found == allFloorProfits.end() ? nullptr : found->second.get();
}

bool ProfitManager::IsInView(const Node& node) const {
    return node.WorldBounds().Overlaps(UDAnchors->WorldBounds());
}

std::vector<int> ProfitManager::FloorIDs() const {
    std::vector<int> ids;
    for (const auto& [id, floor] : allFloorProfits)
        ids.push_back(id);
    return ids;
}

void ProfitManager::SendStrollers() {
    if (petRota.IsDue())
        petRota.RandomShow(FloorIDs(), ConfigurationManager::I().GetAllHappyPetID(),
                           [this](int floorID, int id) { return FindFloor(floorID)->ShowPet(id); });
    if (!ABTest_022::ContainNewAvatar() || !avatar2Rota.IsDue())
        return;
    std::vector<int> working;
    for (const Avatar2Config& member : MuseumStore::I().avatar2Configs)
        if (Avatar2Helper::IsAtWork(member.id))
            working.push_back(member.id);
    avatar2Rota.RandomShow(FloorIDs(), working,
                           [this](int floorID, int id) { return FindFloor(floorID)->ShowAvatar2(id); });
}

void ProfitManager::SpawnEventAvatarDisplay(EventAvatarDisplay& figure) {
    figure.rootRect = MuseumResources::Instantiate("EventRect", *tempParent).Get<EventRect>();
}

int ProfitManager::EventAvatarShow(EventAvatarDisplay& figure, std::function<void(bool)> onEnd) {
    std::vector<int> ids = FloorIDs();
    if (figure.curConfig.event_type == MuseumEventType::thief)
        std::erase_if(ids, [this](int id) { return !FindFloor(id)->HasTable(); });
    if (ids.empty()) {
        Invoke(onEnd, false);
        return -1;
    }
    lastFloorIndex = MuseumCommon::RandomNum(lastFloorIndex, static_cast<int>(ids.size()), 0);
    figure.curSide = figure.curSide < 1 ? 1 : -1;
    FindFloor(ids[lastFloorIndex])->EventShow(figure, figure.curSide, std::move(onEnd));
    return ids[lastFloorIndex];
}

// Pools

Visitor_Coin& ProfitManager::PopCoin(Node& parent) {
    return PopUnder(pools->coinPool, parent);
}

void ProfitManager::PushCoin(Visitor_Coin& coin) {
    coin.Stop();
    coin.GetNode().SetParent(*tempParent);
    pools->coinPool.PushOne(coin);
}

LevelUpEffect& ProfitManager::PopLvUpEffect(Node& parent) {
    return PopUnder(pools->lvUpPools, parent);
}

void ProfitManager::PushLvUpEffect(LevelUpEffect& effect) {
    effect.GetNode().SetParent(*tempParent);
    pools->lvUpPools.PushOne(effect);
}

float ProfitManager::BeginEffect() {
    constexpr double slowSeconds = 0.15;
    effectsBegan = effectsBegan.value_or(Time::Now());
    return Time::Now() - *effectsBegan < slowSeconds ? 0.2f : 0.5f;
}

void ProfitManager::ResetEffect() {
    effectsBegan.reset();
}

// Spares: nothing in the game calls these.
BigNum ProfitManager::FloorMaxSp() {
    BigNum largest;
    for (const auto& [id, floor] : Save().floorProfitDatas)
        largest = std::max(largest, FloorProfitWithTime(floor, 1));
    return largest;
}

void ProfitManager::RemoveShowFloor(int floorID) {
    allFloorProfits.erase(floorID);
}

void ProfitManager::HideFloor(int floorID) {
    if (FloorVisitorDisplay* floor = FindFloor(floorID))
        floor->Hide();
}

} // namespace vistrel::museum
