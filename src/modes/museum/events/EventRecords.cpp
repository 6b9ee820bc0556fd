#include "modes/museum/events/EventRecords.h"

#include "core/base/Search.h"
#include "core/config/MuseumStore.h"
#include "engine/base/Random.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/MuseumReports.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/floors/FloorItem.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/page/PaintingListWindow.h"

namespace vistrel::museum::events {

MuseumEventSaveData& Saved() {
    return MuseumStore::I().museumEventSaveData;
}

void Write() {
    MuseumStore::I().WriteMuseumEventSaveData();
}

bool HasPassed(MuseumEventData& record, int span) {
    return MuseumEventManager::SecondsLeft(record, span) < 0;
}

MuseumEventData& Begin(MuseumEventData record) {
    MuseumCommon::StampDate(record.lastDT);
    return Saved().eventDataPairs[record.eventID] = record;
}

MuseumEventData& BeginVisit(const MuseumEventConfig& config, bool isTutorial) {
    Saved().curEventID_1 = config.id;
    return Begin({.eventID = config.id,
                  .nextPoolId = config.VisitorPool(),
                  .nextTimeCold = Random::Range(config.LeastPause(), config.MostPause()),
                  .active = true,
                  .isTutorial = isTutorial});
}

void EndVisit(int id) {
    if (MuseumEventData* record = MuseumEventManager::FindRecord(id)) {
        record->active = false;
        MuseumCommon::StampDate(record->lastDT);
        Write();
    }
}

void SettleDebts(const MuseumEventConfig& visitor, MuseumEventData& record) {
    if (visitor.event_type != MuseumEventType::rich || record.state < 1)
        return;
    const int paidUp = visitor.RichTaps() + 1;
    if (record.state < paidUp)
        PayInHisStead(visitor, paidUp - std::exchange(record.state, paidUp));
}

void PayInHisStead(const MuseumEventConfig& rich, int taps) {
    const double share = 1.0 * taps / rich.RichTaps();
    PayReward(ProfitManager::AllFloorsProfitWithTime(rich.Coins()) * share, "event", rich.id);
}

void ReSetLastEvent1DT() {
    if (!MuseumEventManager::IsActive(Saved().curEventID_1))
        EndVisit(Saved().curEventID_1);
}

const MuseumEventConfig* Draw(int poolID, MuseumTriggerType family, float thiefFactor, float starFactor) {
    const MuseumEventPoolConfig* pool =
        FindRow(MuseumStore::I().museumEventPoolConfig, &MuseumEventPoolConfig::id, poolID);
    if (!pool)
        return nullptr;
    std::vector<int> weights = pool->weights;
    for (size_t i = 0; i < std::min(weights.size(), pool->event_Ids.size()); ++i)
        if (const MuseumEventConfig* event = MuseumEventManager::FindConfig(pool->event_Ids[i])) {
            const float factor = event->event_type == MuseumEventType::thief  ? thiefFactor
                                 : event->event_type == MuseumEventType::star ? starFactor
                                                                              : 1;
            weights[i] = std::max(static_cast<int>(weights[i] * factor), 0);
        }
    const MuseumEventConfig* drawn =
        MuseumEventManager::FindConfig(MuseumCommon::GetRandomByWeight(pool->event_Ids, weights));
    return drawn && drawn->trigger_type == family ? drawn : nullptr;
}

void ChangeEventRate(double& rate, double percent) {
    ProfitManager::I().ChangeAllFloorEventRate();
    rate = percent;
    Write();
    if (MuseumRect* page = MuseumRect::I())
        page->ChangeAllFloorSpeed();
}

FloorItem* BringIntoView(int floorID) {
    MuseumRect* page = MuseumRect::I();
    FloorItem* row = page && page->IsRunning() ? page->GetFloorByID(floorID) : nullptr;
    if (row)
        page->paintingListWindow->HideTowards(floorID);
    return row;
}

} // namespace vistrel::museum::events
