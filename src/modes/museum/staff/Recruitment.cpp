#include "modes/museum/staff/Recruitment.h"

#include "core/base/Search.h"
#include "core/config/MuseumStore.h"
#include "core/reports/PlReportHelper.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/MuseumReports.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/staff/AvatarResources.h"

namespace vistrel::museum {
namespace {

constexpr int firstPool = 70001;
// After so long an absence, both allowances are a day away again.
constexpr int lapseDays = 3;

MuseumAvatarSaveData& Saved() {
    return MuseumStore::I().museumAvatarSaveData;
}

// None before the first free recruit.
std::optional<int64_t> SecondsSinceFree() {
    std::optional<std::string>& date = Saved().freeGetDT;
    if (!date || date->empty())
        return std::nullopt;
    return TimeUtility::TickCount() - MuseumCommon::ReadDate(date);
}

void RenewVideos() {
    MuseumAvatarSaveData& saved = Saved();
    const DateTime renewed = PersistentDate::StringToDateTime(saved.adRefreshDT.value_or(""));
    const int days = TimeUtility::Now().CalendarDaysSince(renewed);
    if (days > 0 && (days < lapseDays || renewed == DateTime()))
        saved.adGetCount = 0;
    if (days > 0 || TimeUtility::IsBeyondAllZones(renewed))
        MuseumCommon::SetAdRefreshDT();
}

} // namespace

void Recruitment::CheckAllowances() {
    if (SecondsSinceFree().value_or(0) >= lapseDays * DateTime::secondsPerDay)
        MuseumCommon::SetFreeDT();
    RenewVideos();
    // Unsaved, a lapse would begin anew with every start of the game.
    MuseumStore::I().WriteMuseumAvatarData();
}

int64_t Recruitment::SecondsUntilFree() {
    const std::optional<int64_t> waited = SecondsSinceFree();
    return waited ? std::max<int64_t>(DateTime::secondsPerDay - *waited, 0) : 0;
}

int Recruitment::VideosLeft() {
    return std::max(ADGET_LIMIT - Saved().adGetCount, 0);
}

const AvatarPool* Recruitment::CurrentPool() {
    const auto findPool = [](int id) { return FindRow(MuseumStore::I().museumAvatarPoolConfigs, &AvatarPool::ID, id); };
    const auto findLimit = [](int id) {
        return FindRow(MuseumStore::I().museumAvatarPoolLimitConfigs, &AvatarPoolLimit::ID, id);
    };
    const ptrdiff_t unlockFloor = std::ranges::count_if(MuseumStore::I().webMuseumFloorInfos.infos, &FloorInfo::unlock);
    std::set<int> passed{firstPool};
    int id = firstPool;
    for (const AvatarPoolLimit* limit = findLimit(id); limit; limit = findLimit(id)) {
        if ((Saved().allGetCount < limit->operate && unlockFloor < limit->floor) || !findLimit(limit->tarID))
            break;
        if (!findPool(limit->tarID) || !passed.insert(limit->tarID).second) {
            Log::Error("The staff pool ", id, " leads to ", limit->tarID, ", which is missing or has come before");
            break;
        }
        id = limit->tarID;
    }
    return findPool(id);
}

const AvatarConfig* Recruitment::Extract() {
    const AvatarPool* pool = CurrentPool();
    const AvatarConfig* member =
        pool ? AvatarResources::FindMember(MuseumCommon::GetRandomByWeight(pool->avatar_Ids, pool->weights)) : nullptr;
    if (!member)
        Log::Error("Extract Avatar ERROR");
    return member;
}

AvatarEnlistContextData Recruitment::Enlist(const AvatarConfig& member, bool byVideo) {
    MuseumAvatarSaveData& saved = Saved();
    AdjustHelper::SendGalleryControlEvent(
        {.control = 1, .control_sub = member.ID, .control_type = 1, .cost_type = byVideo ? 2 : 0});
    ++saved.allGetCount;
    if (byVideo)
        ++saved.adGetCount;
    else
        MuseumCommon::SetFreeDT();

    AvatarEnlistContextData result{.avatar = member, .formerLevel = AvatarResources::LevelOf(member.ID)};
    if (const AvatarDataConfigs* levels = AvatarResources::FindLevels(member.ID);
        levels && result.formerLevel + 1 >= std::ssize(levels->infos)) {
        result.coins = ProfitManager::AllFloorsProfitWithTime(levels->overflow);
        PayReward(*result.coins, "manager", member.ID);
    } else {
        saved.avatarPairs[member.ID] = result.formerLevel + 1;
        // A supervisor's floor gains by the new level at once.
        if (MuseumRect* page = MuseumRect::I())
            page->ChangeAllFloorSpeed();
    }
    if (byVideo && result.formerLevel == 0)
        AdjustHelper::SendMuseumDepthReport("manager", "", Concat(member.ID));
    PlReportHelper::MuseumReport("manager", Concat(member.ID), byVideo ? "ad" : "free");
    MuseumStore::I().WriteMuseumAvatarData();
    return result;
}

} // namespace vistrel::museum
