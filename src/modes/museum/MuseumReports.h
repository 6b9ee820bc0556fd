#pragma once

#include "core/base/BigNum.h"
#include "core/reports/AdjustHelper.h"
#include "shell/player/PropsHelper.h"

namespace vistrel::museum {

// A rewarded video that a window of the museum offers, with its reports.
struct VideoOffer {
    int videoName = 0;
    const char* id = "";
    int rewardType = 9;
    int rewardNum = 0;
    AdjustHelper::Text subject; // what it is for
    int layer = 0;              // the floor
    int channel = 5;

    AdjustHelper::ADEvent_Old Event() const;
    void ReportShown() const;
    void Ask() const;
};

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
