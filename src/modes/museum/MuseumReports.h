#pragma once

#include "core/base/BigNum.h"
#include "shell/ads/VideoOffer.h"
#include "shell/player/PropsHelper.h"

namespace vistrel::museum {

// What the reports of the museum's videos do not have in common.
struct MuseumVideoEvent {
    int channel = 5;
    int reward_type = 9;
    int reward_num = 0;
    AdjustHelper::Text reward_num_sub;
};

// The offer of a window of the museum.
VideoOffer MuseumVideo(int video, std::string adId, const MuseumVideoEvent& event, int floorID = 0);

// Adds the coins of a reward, and reports them.
void PayReward(BigNum amount, std::string_view key, int subject);
// Takes the price of a floor or a stand, unless a video has paid, and reports the coins.
void PayForUnlock(bool byVideo, const std::string& cost, std::string_view key, int subject);
// For coins that have been added or taken.
void ReportCoins(PropsHelper::ReportType type, BigNum amount, std::string_view key, int subject);
// Reports that a floor, or with an id a stand on it, has been bought.
void ReportUnlock(bool byVideo, const std::string& cost, int floorID, int standID = 0);
// Sends the token that the settings hold for a floor's id, or for "complete", if there is one.
void ReportMilestone(std::string_view milestone);
// The id of the look of that stage, as a text; empty when there is none.
std::string GetAppearanceID(int type, int stage);

} // namespace vistrel::museum
