#include "shell/ads/VideoPayouts.h"

#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "core/config/ConfigurationManager.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "shell/player/PropsHelper.h"

namespace vistrel {

namespace {

constexpr std::string_view scannerVideosKey = "Scan_Watch_AD";
constexpr size_t assetNameContext = 2;

void CountScannerVideo() {
    const int needed = std::max(1, ABTest_005::GetADForScannerTime());
    const int watched = VideoPayouts::ScannerVideosWatched() + 1;
    const bool earned = watched >= needed;
    KeyValueUtils::SetInt(scannerVideosKey, earned ? watched - needed : watched);
    if (earned)
        VideoPayouts::GiveBooster(PropID::Scanner, 1, AdDefine::AD_Scanner);
}

template <class Info> void UnlockIn(Progress<Info>& progress, const std::string& assetName) {
    if (const auto entry = progress.Find(assetName); entry && !entry->unlockLevel)
        progress.Unlock(assetName, true);
}

} // namespace

void VideoPayouts::Pay(int videoName) {
    switch (videoName) {
    case AdDefine::AD_ShopGlass:
    case AdDefine::AD_LimitTimeFailGetGlass:
        GiveBooster(PropID::Glass, 1, videoName);
        break;
    case AdDefine::AD_ShopTimer:
        GiveBooster(PropID::Timer, 1, videoName);
        break;
    case AdDefine::AD_Scanner:
        CountScannerVideo();
        break;
    }
    AdjustHelper::SendOccasion(Concat("video.", videoName));
}

int VideoPayouts::ScannerVideosWatched() {
    return KeyValueUtils::GetInt(scannerVideosKey);
}

void VideoPayouts::GiveBooster(int propId, int count, int videoName) {
    PropsHelper::AcquirePropByID(propId, count, "ad", Concat(videoName));
    PropsHelper::ShowAcquirePropWindow({{.id = propId, .num = count}});
    PlReportHelper::ResGetReport("ad", Concat(propId), count);
}

void VideoPayouts::UnlockLevelIfStillLocked(const IncentiveVideoMessage& video) {
    const std::string assetName = video.Context(assetNameContext);
    if (assetName.empty())
        return;
    LevelStore& levels = ConfigurationManager::I();
    switch (video.VideoName) {
    case AdDefine::AD_UnlockHideLevel:
        return UnlockIn(levels.levelInfos_findHide, assetName);
    case AdDefine::AD_UnlockObjLevel:
        return UnlockIn(levels.levelInfos_findObj, assetName);
    case AdDefine::AD_UnlockDecodeLevel:
        return UnlockIn(levels.levelInfos_decode, assetName);
    case AdDefine::AD_UnlockDifferentLevel:
        return UnlockIn(levels.levelInfos_different, assetName);
    }
}

} // namespace vistrel
