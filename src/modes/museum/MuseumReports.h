#pragma once

#include "core/base/BigNum.h"
#include "shell/ads/VideoOffer.h"
#include "shell/player/PropsHelper.h"

namespace vistrel::museum {

// The offer of a window of the museum. What most of them have in common need not be in the event.
VideoOffer MuseumVideo(int video, std::string adId, AdjustHelper::ADEvent_Old event, int floorID = 0);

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
