#include "modes/museum/MuseumReports.h"

#include "core/base/PropConfig.h"
#include "core/base/Search.h"
#include "core/config/MuseumStore.h"
#include "modes/museum/income/ProfitManager.h"

namespace vistrel::museum {

VideoOffer MuseumVideo(int video, std::string adId, const MuseumVideoEvent& event, int floorID) {
    return {.video = video,
            .adId = std::move(adId),
            .event = AdjustHelper::ADEvent_Old{.stage_type = 8,
                                               .type = 1,
                                               .type_sub = 2,
                                               .channel = event.channel,
                                               .reward_type = event.reward_type,
                                               .reward_num = event.reward_num,
                                               .reward_num_sub = event.reward_num_sub},
            .layer = Concat(floorID)};
}

void PayReward(BigNum amount, std::string_view key, int subject) {
    ProfitManager::I().AddCoin(amount);
    ReportCoins(PropsHelper::Gained, amount, key, subject);
}

void PayForUnlock(bool byVideo, const std::string& cost, std::string_view key, int subject) {
    if (byVideo)
        return;
    ProfitManager::I().ReduceCoin(BigNum(cost));
    ReportCoins(PropsHelper::Used, BigNum(cost), key, subject);
}

void ReportCoins(PropsHelper::ReportType type, BigNum amount, std::string_view key, int subject) {
    PropsHelper::SendDepthReport(type, PropID::MuseumCoin, amount.ToString(), ProfitManager::GetUserProfit().ToString(),
                                 key, Concat(subject));
}

void ReportUnlock(bool byVideo, const std::string& cost, int floorID, int standID) {
    const bool isFloor = standID == 0;
    AdjustHelper::SendGalleryControlEvent({.control = isFloor ? 5 : 4,
                                           .layer = floorID,
                                           .control_sub = isFloor ? floorID : standID,
                                           .control_type = 30,
                                           .cost_type = byVideo ? 2 : 1,
                                           .cost_num = byVideo ? "" : cost});
    AdjustHelper::SendMuseumDepthReport(isFloor ? "unlockFloor" : "unlockTable", Concat(floorID),
                                        isFloor ? "" : Concat(StandID::Key(floorID, standID)), {}, 0, 0,
                                        byVideo ? "" : Concat(PropID::MuseumCoin));
}

void ReportMilestone(std::string_view milestone) {
    AdjustHelper::SendOccasion(Concat("museum.", milestone));
}

std::string GetAppearanceID(int type, int stage) {
    const MuseumAppearanceConfig* look = FindRow(MuseumStore::I().museumAppearanceConfig, [&](const auto& row) {
        return row.app_type == type && row.original_stage == stage;
    });
    return look ? Concat(look->id) : "";
}

} // namespace vistrel::museum
