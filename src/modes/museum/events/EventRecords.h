#pragma once

#include "core/config/MuseumSaveRecords.h"

namespace vistrel::museum {
class FloorItem;
}

// What the families of events share. All that is known of an event is its record in the save.
namespace vistrel::museum::events {

MuseumEventSaveData& Saved();
void Write();
bool HasPassed(MuseumEventData& record, int span);
// From now, in the place of any earlier record of that event.
MuseumEventData& Begin(MuseumEventData record);
MuseumEventData& BeginVisit(const MuseumEventConfig& config, bool isTutorial);
// The pause before the next visitor counts from here.
void EndVisit(int id);
// Lets that pause count from now, unless a visit has begun meanwhile.
void ReSetLastEvent1DT();
// For a visit that ends without its figure: pays what a rich man still owes. His `state` is 1 from his video on, and
// grows with each tap.
void SettleDebts(const MuseumEventConfig& visitor, MuseumEventData& record);
// For a rich man who is no longer there to drop them: the coins of so many of his taps.
void PayInHisStead(const MuseumEventConfig& rich, int taps);
// Null when the pool gives nobody of that family. The factors are for the weights of thieves and of stars.
const MuseumEventConfig* Draw(int poolID, MuseumTriggerType family, float thiefFactor = 1, float starFactor = 1);
// What the stands have earned so far is settled at the old rate.
void ChangeEventRate(double& rate, double percent);
// Null when the player is elsewhere.
FloorItem* BringIntoView(int floorID);

} // namespace vistrel::museum::events
