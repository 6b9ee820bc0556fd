#pragma once

#include "core/config/MuseumSaveRecords.h"

namespace vistrel::museum {

class FloorItem;

// What all families of events do with their records, which are all that is known of them.
namespace events {

MuseumEventSaveData& Saved();
void Write();
bool HasPassed(MuseumEventData& record, int span);
// In the place of any earlier record of that event, from now.
MuseumEventData& Begin(MuseumEventData record);
MuseumEventData& BeginVisit(const MuseumEventConfig& config, bool isTutorial);
// The pause before the next visitor counts from here.
void EndVisit(int id);
// A visit ends without its figure. A rich man's `state` is 1 from his video on, and grows with each tap.
void SettleDebts(const MuseumEventConfig& visitor, MuseumEventData& record);
// For a rich man who is no longer there to drop them: the coins of so many of his taps.
void PayInHisStead(const MuseumEventConfig& rich, int taps);
// Begins that pause anew. A visit that has begun meanwhile keeps its time.
void ReSetLastEvent1DT();
// With a factor for the weights of thieves and one for those of stars.
const MuseumEventConfig* Draw(int poolID, MuseumTriggerType family, float thiefFactor = 1, float starFactor = 1);
// What the stands have earned so far is settled at the old rate.
void ChangeEventRate(double& rate, double percent);
// Null when the player is elsewhere.
FloorItem* BringIntoView(int floorID);

} // namespace events

} // namespace vistrel::museum
