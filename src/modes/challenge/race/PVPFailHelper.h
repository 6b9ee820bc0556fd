#pragma once

#include "core/base/ClockText.h"
#include "core/base/KeyValueUtils.h"
#include "core/time/PersistentDate.h"
#include "engine/base/Strings.h"

namespace vistrel::challenge {

// A race that was lost or left locks the mode for ten minutes of trusted time.
struct PVPFailHelper {
    static constexpr const char* pvpfail_different_date = "pvpfail_different_date";
    static constexpr int intervalTime = 600;

    static void SaveFailTime() { PersistentDate::SaveTimestamp(pvpfail_different_date); }
    static void ClearFailTime() { KeyValueUtils::DeleteKey(pvpfail_different_date); }
    static int64_t GetLastDT() { return PersistentDate::LoadPastTimestamp(pvpfail_different_date); }

    // In seconds, never more than the lock lasts; 0 without a lock.
    static int64_t GetRemainTime() {
        const int64_t now = PersistentDate::GetCurrentTimestamp();
        return std::clamp(GetLastDT(), now - intervalTime, now) + intervalTime - now;
    }

    // Such as "09:59".
    static std::string RemainText() { return MinutesText(GetRemainTime()); }
};

} // namespace vistrel::challenge
