#include "shell/ads/VideoPayouts.h"

#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "core/config/LevelMode.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/LimitTimeAD.h"
#include "shell/player/OpenLevel.h"
#include "shell/player/PropsHelper.h"

namespace vistrel {

namespace {

constexpr std::string_view scannerVideosKey = "Scan_Watch_AD";

template <int propId> void PayBooster(const IncentiveVideoMessage& video) {
    VideoPayouts::GiveBooster(propId, 1, video.VideoName);
}

void CountScannerVideo(const IncentiveVideoMessage& video) {
    constexpr int needed = ABTest_005::GetADForScannerTime();
    const int watched = VideoPayouts::ScannerVideosWatched() + 1;
    const bool earned = watched >= needed;
    KeyValueUtils::SetInt(scannerVideosKey, earned ? watched - needed : watched);
    if (earned)
        PayBooster<PropID::Scanner>(video);
}

void PayLevel(const IncentiveVideoMessage& video) {
    const std::string asset = video.Subject();
    if (asset.empty())
        return;
    if (video.VideoName == AdDefine::AD_UnlockHideLevel || video.VideoName == AdDefine::AD_UnlockObjLevel)
        AdjustHelper::SendOccasion("levelUnlockedByVideo");
    for (const LevelMode* mode : LevelModes::I().All())
        if (mode->unlockVideo == video.VideoName)
            OpenLevel(*mode, asset);
}

// The number of magnifiers that the map or story gives for it, if any.
void PayMapVideo(const IncentiveVideoMessage& video) {
    if (const int count = ParseInt(video.Subject()).value_or(0); count > 0)
        VideoPayouts::GiveBooster(PropID::Glass, count, video.VideoName);
}

// The window that stands in for another video names that one's code, and behind it what that one is watched for.
void PayInItsPlace(const IncentiveVideoMessage& video) {
    if (video.Contexts.size() > 1)
        VideoPayouts::I().Pay(
            {ParseInt(video.Context(1)).value_or(0), {video.Contexts.begin() + 2, video.Contexts.end()}});
}

} // namespace

VideoPayouts::VideoPayouts() {
    Add(AdDefine::AD_ShopGlass, PayBooster<PropID::Glass>);
    Add(AdDefine::AD_LimitTimeFailGetGlass, PayBooster<PropID::Glass>);
    Add(AdDefine::AD_ShopTimer, PayBooster<PropID::Timer>);
    Add(AdDefine::AD_Scanner, CountScannerVideo);
    Add(AdDefine::AD_TimedOffer, LimitTimeAD::Pay);
    Add(AdDefine::AD_BigMap, PayMapVideo);
    Add(AdDefine::AD_UnlockLevel_GlassWindow, PayInItsPlace);
}

void VideoPayouts::Add(int videoName, Payout payout) {
    if (!payouts.emplace(videoName, std::move(payout)).second)
        Log::Error("Video ", videoName, " has two payouts");
}

void VideoPayouts::Pay(const IncentiveVideoMessage& video) const {
    if (const auto found = payouts.find(video.VideoName); found != payouts.end())
        found->second(video);
    else if (LevelModes::Find(&LevelMode::unlockVideo, video.VideoName))
        PayLevel(video);
}

int VideoPayouts::ScannerVideosWatched() {
    return KeyValueUtils::GetInt(scannerVideosKey);
}

void VideoPayouts::GiveBooster(int propId, int count, int videoName) {
    PropsHelper::AcquirePropByID(propId, count, "ad", Concat(videoName));
    PropsHelper::ShowAcquirePropWindow({{.id = propId, .num = count}});
    PlReportHelper::ResGetReport("ad", Concat(propId), count);
}

} // namespace vistrel
