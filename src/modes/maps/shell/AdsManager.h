#pragma once

#include "core/base/SubGameType.h"
#include "engine/base/Ref.h"
#include "engine/base/Single.h"

#include <string>

namespace vistrel::maps {

// When the maps show ads. Each level counts down to a prompt of its mode, which leads to an interstitial.
class AdsManager : public Single<AdsManager>, public Object {
public:
    static constexpr const char* RewardADID_InGameSp = "limittime_magnitier";
    static constexpr const char* RewardADID_AI_GetLife = "ad_continue";

    SubGameType GameType = SubGameType::FindLarge;
    bool Pause = false;       // while a guide step is shown
    int AdsPauseInterval = 0; // seconds of grace
    float BannerSize = 0;     // with all that lies below it, in design units

    void SetGameType(SubGameType gameType) { GameType = gameType; }
    // Starts the level's countdown afresh.
    void SetCurLevel(const std::string& mapid, int levelid);
    // No countdown runs, and none is held, until the next level.
    void LeaveLevel();
    int GetInterval() const;
    void OnOneSecondUpdate();

    // After the prompt. Its end starts the countdown again.
    void ShowInterstitalAds_InGame(bool changeCount = false);
    void ShowInterstitalAds_Common();
    // `call` runs only after a whole video, and whether or not the map is still there: guard what it shows.
    void ShowRewardAds(Action call, std::string_view adid, int magnifiers = 0);
    void ShowBanner();
    // For a window that has been resized.
    void MeasureBanner();
    void HideBanner();
    void RefreshUI();

    // Spares: nothing in the game calls these.
    float GetBannerSize() const { return BannerSize; }

private:
    struct LevelAds {
        int LevelAdsInterval = 0; // seconds until the prompt
        int LeftCount = 0;
        bool NeedShowAds = false;
    };

    void RestartCountdown();
    void ShowInterstitial(Action onClosed);

    LevelAds level; // every entry starts afresh, so only the one in play matters
};

} // namespace vistrel::maps
