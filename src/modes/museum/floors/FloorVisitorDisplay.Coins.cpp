// The coins on a floor. Their values are only in the income record; a coin on the screen knows its key there.

#include "modes/museum/floors/FloorVisitorDisplay.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/base/Search.h"
#include "engine/base/Random.h"
#include "modes/museum/events/MuseumEvents.h"
#include "modes/museum/floors/Effects.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/income/SeatIncome.h"
#include "modes/museum/page/MuseumRect.h"

namespace vistrel::museum {
namespace {

constexpr float EVENT_RICH_RIGHTX = 500;
constexpr float EVENT_RICH_BRUST_Y = 150;
constexpr float EVENT_RICH_Y = 700;
constexpr int EVENT_RICH_COIN_NUM = 5;

float RandomHeight() {
    return Random::Range(0.f, MuseumCommon::COIN_RANDOM_Y);
}

BigNum TakeOut(InsertionMap<int, BigNum>& coins, int key) {
    const BigNum value = coins[key];
    coins.erase(key);
    return value;
}

} // namespace

// Makes the stand's slots, and lays the saved coins into the first of them.
void FloorVisitorDisplay::SpawnOfflineCoin(const Visitor_ArtPlatInfo& stand) {
    constexpr int count = MuseumCommon::COIN_MAX;
    CoinSlots& slots = artCoins[stand.id];
    for (int slot = 0; const int fifth : MuseumCommon::RandomNum(count, count)) {
        const float stray = Random::Range(-MuseumCommon::COIN_FLOW_OFFX, MuseumCommon::COIN_FLOW_OFFX);
        slots.curPos[slot] = {Lerp(stand.sitPos[0], stand.sitPos[1], 1.f * fifth / count + stray), RandomHeight()};
        slots.free.push_back(slot++);
    }
    if (!Saved().seatProfitDatas.contains(stand.id))
        return;
    InsertionMap<int, BigNum>& lying = Saved().seatProfitDatas[stand.id].coinProfitPair;
    for (const auto& [oldSlot, value] : std::exchange(lying, {})) {
        const int slot = slots.free.empty() ? 0 : slots.free.front();
        lying[slot] += value;
        if (!slots.free.empty())
            AddSeatCoin(stand, slot).SetPos(slots.curPos[slot]);
    }
}

void FloorVisitorDisplay::SpawnCoin(int artID, Vec2 fromWorld) {
    // The exhibit may have gone while its visitor looked at it.
    const Visitor_ArtPlatInfo* stand = FindRow(thisFloorInfo.artPlats, &Visitor_ArtPlatInfo::id, artID);
    if (!stand)
        return;
    ProfitManager& profit = ProfitManager::I();
    SeatProfitData& seat = Saved().seatProfitDatas[artID];
    const auto takePool = [&] { return GetCurProfitPool(seat, Saved(), true, MuseumEvents::GetEventRate()); };
    CoinSlots& slots = artCoins[artID];
    if (slots.free.empty()) {
        seat.coinProfitPair[0] += takePool();
        return;
    }
    const int slot = slots.free.front();
    seat.coinProfitPair[slot] = profit.IsTutorial ? MuseumCommon::TUT_FirstCoin : takePool();
    Visitor_Coin& coin = AddSeatCoin(*stand, slot);
    coin.Show(thisFloorInfo.coinContent[stand->seat]->ToLocal(fromWorld), slots.curPos[slot]);
    if (profit.IsTutorial)
        profit.tutorialCoinTran = coin.Btn().GetNode();
}

Visitor_Coin& FloorVisitorDisplay::AddSeatCoin(const Visitor_ArtPlatInfo& stand, int slot) {
    std::erase(artCoins[stand.id].free, slot);
    Visitor_Coin& coin = ProfitManager::I().PopCoin(*thisFloorInfo.coinContent[stand.seat]);
    coin.Btn().SelectAction = WhileAlive(this, [this, &coin, artID = stand.id, slot](CollectKind kind) {
        ProfitManager& profit = ProfitManager::I();
        profit.tutSecectCoin |= profit.IsTutorial;
        OnCoinSelected(kind);
        artCoins[artID].free.push_back(slot);
        profit.TakeCoin(coin, TakeOut(Saved().seatProfitDatas[artID].coinProfitPair, slot));
    });
    return coin;
}

void FloorVisitorDisplay::SpawnEventCoinDisplay() {
    const auto places = std::exchange(Saved().spCoinPos, {});
    for (const auto& [number, value] : std::exchange(Saved().spCoinBigNum, {})) {
        Vec2 place;
        if (const auto found = places.find(number); found != places.end() && found->second.size() >= 2)
            place = {static_cast<float>(std::clamp<double>(found->second[0], -EVENT_RICH_RIGHTX, EVENT_RICH_RIGHTX)),
                     static_cast<float>(std::clamp<double>(found->second[1], 0, MuseumCommon::COIN_RANDOM_Y))};
        AddEventCoin(*thisFloorInfo.coinContent[Visitor_ArtPlatInfo::table], value, place).SetPos(place);
    }
}

void FloorVisitorDisplay::EventBrustCoin(const EventAvatarDisplay& figure) {
    constexpr int arcSteps = 6;
    const BigNum value =
        MuseumEvents::I().curEventProfit / (std::max(figure.clickMax, 1) * double{EVENT_RICH_COIN_NUM});
    const Vec2 hand = figure.rootRect->GetNode().LocalPosition() + Vec2{0, EVENT_RICH_BRUST_Y};
    for (int shower = 0; shower < figure.brustCount; ++shower) {
        AudioManager::I().PlaySound(AudioName::museum_event_rich);
        const int onTheLeft = 2 + event_side_index++ % 2;
        for (int i = 0; i < EVENT_RICH_COIN_NUM; ++i) {
            const Vec2 place{Random::Range(0.f, EVENT_RICH_RIGHTX) - (i < onTheLeft ? EVENT_RICH_RIGHTX : 0),
                             RandomHeight()};
            AddEventCoin(*thisFloorInfo.lines[Visitor_FloorInfo::StrollLine], value, place)
                .Show(MuseumCommon::BezierCurveWithThree(hand, place + Vec2{0, EVENT_RICH_Y}, place, arcSteps),
                      *thisFloorInfo.coinContent[Visitor_ArtPlatInfo::table]);
        }
    }
    ProfitManager::I().RefreshProfitSaveData(true);
}

Visitor_Coin& FloorVisitorDisplay::AddEventCoin(Node& parent, BigNum value, Vec2 place) {
    const int number = event_coin_index++;
    Saved().spCoinBigNum[number] = value;
    Saved().spCoinPos[number] = {place.x, place.y};
    Visitor_Coin& coin = ProfitManager::I().PopCoin(parent);
    coin.Btn().SelectAction = WhileAlive(this, [this, &coin, number](CollectKind kind) {
        OnCoinSelected(kind);
        Saved().spCoinPos.erase(number);
        ProfitManager::I().TakeCoin(coin, TakeOut(Saved().spCoinBigNum, number));
    });
    return coin;
}

// A finger that sweeps up coins must not scroll the page.
void FloorVisitorDisplay::OnCoinSelected(CollectKind kind) {
    if (kind != CollectKind::Finger)
        return;
    AudioManager::I().PlaySound(AudioName::museum_coin_sel);
    if (ProfitManager& profit = ProfitManager::I(); !profit.IsTutorial && !profit.TutorialCanSelCoin) {
        profit.page->CloseScrollRect(true);
        IsSelectingCoin = true;
    }
}

void FloorVisitorDisplay::CollectAt(Rect worldRect) {
    for (const Node* layer : thisFloorInfo.coinContent)
        for (CoinButton* button : layer->GetAll<CoinButton>(false))
            if (button->GetNode().WorldBounds().Overlaps(worldRect))
                button->Collect(CollectKind::Staff);
}

} // namespace vistrel::museum
