#include "shell/player/WeekCard.h"

#include "core/base/Counts.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/reports/PlReportHelper.h"
#include "core/time/TrustedClock.h"
#include "host/VexelAgent.h"
#include "shell/player/CheckInUtils.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/RedDotHelper.h"

namespace vistrel {
namespace {

// Marks the bought card as found expired. Only the network sets the trusted clock back, and then the mark was wrong.
constexpr std::string_view overDueAlreadyKey = "WeekCard_OverDueAlready";
constexpr int mostFreeCards = 2;

// A card that has been ended does not come back.
bool IsDateCertain() {
    return !TrustedClock::I().IsGuess();
}

void RefreshRedDot() {
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::WeekCard);
}

} // namespace

const WeekCard WeekCard::bought{.heldKey = "WeekCard_Key",
                                .overDueKey = "WeekCard_Checkin_OverDueKey",
                                .dayKey = "WeekCard_Checkin_DayKey",
                                .timeKey = "WeekCard_Checkin_TimeKey",
                                .magnifiers = 5,
                                .reportKey = "payment",
                                .reportSubKey = SystemDefine::sku_weekcard};

const WeekCard WeekCard::free{.heldKey = "WeekCard_Free_Key",
                              .overDueKey = "WeekCard_Free_Checkin_OverDueKey",
                              .dayKey = "WeekCard_Free_Checkin_DayKey",
                              .timeKey = "WeekCard_Free_Checkin_TimeKey",
                              .magnifiers = 1,
                              .reportKey = "week_card",
                              .reportSubKey = "week_card"};

bool WeekCard::IsHeld() const {
    return this == &bought ? KeyValueUtils::GetInt(heldKey) != 0 : KeyValueUtils::HasKey(heldKey);
}

bool WeekCard::IsValid() const {
    const bool wasFoundOverDue = this == &bought && KeyValueUtils::HasKey(overDueAlreadyKey);
    return IsHeld() && !wasFoundOverDue && !CheckInUtils::IsOverDue(overDueKey);
}

bool WeekCard::IsClaimDue() const {
    return IsValid() && CheckInUtils::HasDailyBonus(dayKey);
}

void WeekCard::Start() const {
    if (this == &bought) {
        KeyValueUtils::SetInt(heldKey, 1);
        KeyValueUtils::DeleteKey(overDueAlreadyKey);
    } else {
        KeyValueUtils::SetFlag(heldKey);
        AddToCount(SystemDefine::WEEKCARD_FREE_COUNT, 1);
    }
    CheckInUtils::SetOverDue(overDueKey, days);
    KeyValueUtils::Save(); // it has been paid for
    RefreshRedDot();
}

void WeekCard::Claim() const {
    if (IsClaimDue()) {
        CheckInUtils::SaveGetDailyBonusDay(dayKey);
        PropsHelper::AcquirePropByID(PropID::Glass, magnifiers, reportKey, reportSubKey);
        PlReportHelper::ResGetReport("weekly_card", Concat(PropID::Glass), magnifiers);
        PropsHelper::ShowAcquirePropWindow({{.id = PropID::Glass, .num = magnifiers}});
    }
    RefreshRedDot();
}

void WeekCard::End() const {
    for (const std::string_view key : {heldKey, overDueKey, dayKey, timeKey})
        KeyValueUtils::DeleteKey(key);
    if (this == &bought) {
        KeyValueUtils::SetInt(heldKey, 0);
        KeyValueUtils::DeleteKey(overDueAlreadyKey);
    }
    RefreshRedDot();
}

void WeekCard::CheckWeekCardOverDue() {
    if (!CheckInUtils::IsOverDue(bought.overDueKey)) {
        KeyValueUtils::DeleteKey(overDueAlreadyKey);
    } else if (!bought.IsHeld() || IsDateCertain()) {
        KeyValueUtils::SetFlag(overDueAlreadyKey);
        VexelAgent::SendMessage(SystemDefine::Weekcard_OverDue, 0);
    }
    CheckFreeCardOverDue();
}

void WeekCard::CheckFreeCardOverDue() {
    if (IsDateCertain() && CheckInUtils::IsOverDue(free.overDueKey))
        free.End();
}

bool WeekCard::IsFreeCardOffered() {
    return KeyValueUtils::GetInt(SystemDefine::WEEKCARD_FREE_SHOW_KEY) == 1 &&
           KeyValueUtils::GetInt(SystemDefine::WEEKCARD_FREE_COUNT) < mostFreeCards;
}

} // namespace vistrel
