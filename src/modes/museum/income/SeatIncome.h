#pragma once

// What stands earn. Nothing is added up frame by frame: income follows from the saved speeds, bonuses and dates.

#include "core/config/MuseumSaveRecords.h"

namespace vistrel::museum {

// The stand's pool and what it has earned since its date. With `clear`, the caller takes it all.
BigNum GetCurProfitPool(SeatProfitData& seat, const FloorProfitData& floor, bool clear, double eventBuff);
// What it has earned so far goes into its pool, and from now on it earns at the new speed.
void SettleSeat(SeatProfitData& seat, const FloorProfitData& floor, double eventBuff, BigNum newSpeed);

// Over a span, without the events' bonus and without the pools.
BigNum GetCurProfitPoolOffline(const SeatProfitData& seat, const FloorProfitData& floor, double seconds);
BigNum FloorProfitWithTime(const FloorProfitData& floor, double seconds);

} // namespace vistrel::museum
