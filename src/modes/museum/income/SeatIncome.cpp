#include "modes/museum/income/SeatIncome.h"

#include "core/time/TimeUtility.h"
#include "modes/museum/MuseumCommon.h"

namespace vistrel::museum {
namespace {

// Each product is rounded, so their order counts.
BigNum BuffedSpeed(const SeatProfitData& seat, const FloorProfitData& floor) {
    return seat.speed * (1 + floor.thingBuff) * (1 + floor.popularity) * (1 + floor.avaProfitBuff);
}

} // namespace

BigNum GetCurProfitPool(SeatProfitData& seat, const FloorProfitData& floor, bool clear, double eventBuff) {
    if (seat.speed == 0)
        return 0;
    const double seconds = TimeUtility::TickCount() - MuseumCommon::ReadDate(seat.dt);
    const BigNum income = seat.curProfitPool + BuffedSpeed(seat, floor) * eventBuff * seconds;
    if (clear) {
        seat.curProfitPool = 0;
        MuseumCommon::StampDate(seat.dt);
    }
    return income;
}

void SettleSeat(SeatProfitData& seat, const FloorProfitData& floor, double eventBuff, BigNum newSpeed) {
    // An empty stand keeps its pool for its next exhibit.
    if (seat.speed != 0)
        seat.curProfitPool = GetCurProfitPool(seat, floor, false, eventBuff);
    MuseumCommon::StampDate(seat.dt);
    seat.speed = newSpeed;
}

BigNum GetCurProfitPoolOffline(const SeatProfitData& seat, const FloorProfitData& floor, double seconds) {
    return BuffedSpeed(seat, floor) * seconds;
}

BigNum FloorProfitWithTime(const FloorProfitData& floor, double seconds) {
    BigNum sum;
    for (const auto& [id, seat] : floor.seatProfitDatas)
        sum += GetCurProfitPoolOffline(seat, floor, seconds);
    return sum;
}

} // namespace vistrel::museum
