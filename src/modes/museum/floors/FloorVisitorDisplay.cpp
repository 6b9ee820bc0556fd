#include "modes/museum/floors/FloorVisitorDisplay.h"

#include "core/base/Search.h"
#include "core/config/MuseumStore.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/CanvasGroup.h"
#include "modes/museum/events/MuseumEvents.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/income/SeatIncome.h"
#include "modes/museum/page/MuseumRect.h"

namespace vistrel::museum {
namespace {

constexpr float VISITOR_INTERVAL = 3;
constexpr float VISITOR_SIT_DUR = 5;
constexpr float VISITOR_MAXSPEED = 500;
constexpr int firstVisitorID = 60001;
constexpr Vec2 visitorsHand{20, 100};

} // namespace

FloorProfitData& FloorVisitorDisplay::Saved() const {
    return MuseumStore::I().museumProfitSaveData.floorProfitDatas[thisFloorInfo.id];
}

void FloorVisitorDisplay::UpdateVisitorDisplay(const Visitor_FloorInfo& floorInfo, bool eventRateChanged) {
    const bool isNew = !thisFloorInfo.row;
    isTutorialOnce |= ProfitManager::I().IsTutorial;
    thisFloorInfo = floorInfo;

    FloorProfitData& saved = Saved();
    const bool buffsChanged = saved.popularity != floorInfo.popularity || saved.thingBuff != floorInfo.thingBuff ||
                              saved.avaProfitBuff != floorInfo.avaProfitBuff;
    saved.popularity = floorInfo.popularity;
    saved.avaProfitBuff = floorInfo.avaProfitBuff;
    saved.thingBuff = floorInfo.thingBuff;
    saved.thief = floorInfo.thief;
    saved.star = floorInfo.star;
    SettleSeats(eventRateChanged || buffsChanged);

    SetUpSupervisor();
    if (randomFirst < 0)
        randomFirst = Random::Range(0, static_cast<int>(floorInfo.artPlats.size()));
    for (const Visitor_ArtPlatInfo& stand : floorInfo.artPlats)
        if (!artCoins.contains(stand.id))
            SpawnOfflineCoin(stand);
    if (isNew)
        SpawnEventCoinDisplay();
}

// A stand that has been emptied settles too, and then earns nothing.
void FloorVisitorDisplay::SettleSeats(bool all) {
    FloorProfitData& saved = Saved();
    for (const Visitor_ArtPlatInfo& stand : thisFloorInfo.artPlats)
        saved.seatProfitDatas[stand.id];
    for (auto& [id, seat] : saved.seatProfitDatas) {
        const Visitor_ArtPlatInfo* stand = FindRow(thisFloorInfo.artPlats, &Visitor_ArtPlatInfo::id, id);
        if (const BigNum speed = stand ? stand->profit : 0; all || seat.speed != speed)
            SettleSeat(seat, saved, MuseumEvents::GetEventRate(), speed);
    }
}

void FloorVisitorDisplay::Update() {
    ProfitManager& profit = ProfitManager::I();
    if (IsSelectingCoin && std::ranges::all_of(Input::I().Touches(), &Touch::HasLifted)) {
        IsSelectingCoin = false;
        profit.page->EndSweep();
    }
    if (std::exchange(isTutorialOnce, false) || !profit.IsTutorial) {
        timmer += Time::Delta();
        if (timmer >= VISITOR_INTERVAL / (thisFloorInfo.popularity * 0.2f + 1) &&
            visitors.size() < thisFloorInfo.artPlats.size()) {
            timmer = 0;
            SpawnVisitor();
        }
    }
    StepVisitors();
    StepFigures();
}

void FloorVisitorDisplay::SpawnVisitor() {
    // The last kind in the table is never drawn.
    const std::vector<VisitorConfig>& kinds = MuseumStore::I().museumVisitorConfigs;
    const int kindID =
        MuseumCommon::RandomNum(visitorConfigIDs, firstVisitorID + static_cast<int>(kinds.size()) - 1, firstVisitorID);
    const VisitorConfig* kind = FindRow(kinds, &VisitorConfig::id, kindID);
    if (!kind)
        return;
    randomFirst = randomFirst + 1 < std::ssize(thisFloorInfo.artPlats) ? randomFirst + 1 : 0;
    const Visitor_ArtPlatInfo& stand = thisFloorInfo.artPlats[randomFirst];
    const int side = Random::Range(0, 2);
    const int firstLine =
        stand.seat == Visitor_ArtPlatInfo::table ? Visitor_FloorInfo::TableLines : Visitor_FloorInfo::FrameLines;
    const float ownSpeed = Random::Range(static_cast<float>(kind->minSpeed), static_cast<float>(kind->maxSpeed));
    const float speed = std::min(ownSpeed * (thisFloorInfo.popularity + 1), VISITOR_MAXSPEED);

    VisitorDisplay& visitor = visitors.emplace_back();
    visitor.artID = stand.id;
    visitor.config = *kind;
    visitor.idleRate = speed / ((kind->minSpeed + kind->maxSpeed) / 2);
    visitor.SetTarget(*thisFloorInfo.lines[firstLine + Random::Range(0, 2)], side == 0 ? -1 : 1, stand.sitPos[side],
                      speed, VISITOR_SIT_DUR / (visitor.idleRate + 1));
    DressVisitor(visitor);
}

void FloorVisitorDisplay::StepVisitors() {
    for (VisitorDisplay& visitor : visitors) {
        if (!visitor.TimeGo(Time::Delta() * ProfitManager::I().SpeedAdd))
            continue;
        DressVisitor(visitor);
        if (visitor.state == Walker::WalkingOut) {
            SpawnCoin(visitor.artID, visitor.rootRect->ToWorld(visitorsHand));
        } else if (visitor.state == Walker::Off) {
            visitor.rootRect->Destroy();
            visitorConfigIDs.erase(visitor.config.id);
        }
    }
    visitors.remove_if([](const VisitorDisplay& visitor) { return visitor.state == Walker::Off; });
}

void FloorVisitorDisplay::DressVisitor(VisitorDisplay& visitor) {
    constexpr float blendSeconds = 0.3f;
    if (!Showing || visitor.state == Walker::Off)
        return visitor.skin.Shed();
    ProfitManager& profit = ProfitManager::I();
    visitor.skin.Wear(profit.visitorArmatures, visitor.config.name, *visitor.rootRect, personScale);
    const char* animation = visitor.state != Walker::Stopped ? "walk" : Random::Range(0, 2) == 0 ? "idle" : "idle_2";
    visitor.skin.Play(animation, visitor.idleRate * visitor.config.aniSpeed * profit.SpeedAdd, blendSeconds);
}

void FloorVisitorDisplay::Show() {
    if (!std::exchange(Showing, true))
        DressAll();
}

void FloorVisitorDisplay::Hide() {
    if (std::exchange(Showing, false))
        DressAll();
}

void FloorVisitorDisplay::DressAll() {
    for (VisitorDisplay& visitor : visitors)
        DressVisitor(visitor);
    DressSupervisor();
    DressStroller(petDisplay);
    DressStroller(avatar2Display);
    if (eventAvatarDisplay) {
        eventAvatarDisplay->SetRoot(Showing);
        EventAvatarCall(false);
    }
}

void FloorVisitorDisplay::CtrlCoinRay(bool on) {
    for (Node* layer : thisFloorInfo.coinContent)
        layer->GetOrAdd<CanvasGroup>().blocksTaps = on;
}

} // namespace vistrel::museum
