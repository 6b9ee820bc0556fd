#include "modes/maps/shell/AdsManager.h"

#include "engine/draw/Screen.h"
#include "modes/maps/shell/MapModuleBase.h"

namespace vistrel::maps {

using Facade = BigMapMiddlewareUtil;

void AdsManager::SetCurLevel(const std::string& mapid, int levelid) {
    constexpr int unlimited = 999999;
    const bool isVeryFirstLevel = mapid == "1" && levelid == 1;
    level.LeftCount = isVeryFirstLevel ? 0 : unlimited;
    RestartCountdown();
}

void AdsManager::LeaveLevel() {
    level = {};
    Pause = false;
}

int AdsManager::GetInterval() const {
    return Facade::GetAutoInterstitialCd(GameType);
}

void AdsManager::RestartCountdown() {
    level.LevelAdsInterval = GetInterval();
    level.NeedShowAds = level.LevelAdsInterval > 0;
}

void AdsManager::OnOneSecondUpdate() {
    AppStart& app = AppStart::I();
    if (app.PauseGame || Pause)
        return;
    if (AdsPauseInterval > 0) {
        --AdsPauseInterval;
        return;
    }
    if (Facade::HasFreeAD() || !level.NeedShowAds || level.LeftCount <= 0 || --level.LevelAdsInterval > 0)
        return;
    if (MapModuleBase* mode = AppStart::FindMapModule(GameType); mode && mode->ShowAdsLayer())
        app.Pause();
}

void AdsManager::ShowInterstitial(Action onClosed) {
    AppStart& app = AppStart::I();
    app.Pause();
    Facade::ShowAd(AdType::INTERSTITIAL, app, [&app, onClosed](AdResult) {
        app.Resume();
        Invoke(onClosed);
    });
}

void AdsManager::ShowInterstitalAds_InGame(bool changeCount) {
    ShowInterstitial([this, changeCount] {
        RestartCountdown();
        level.LeftCount -= changeCount;
    });
}

void AdsManager::ShowInterstitalAds_Common() {
    ShowInterstitial({});
}

void AdsManager::ShowRewardAds(Action call, std::string_view adid, int magnifiers) {
    const auto onResult = [call = std::move(call)](AdResult result) {
        if (result == AdResult::COMPLETE)
            Invoke(call);
    };
    Facade::ShowAd(AdType::VIDEO, this, onResult, adid, magnifiers);
}

void AdsManager::ShowBanner() {
    Facade::ShowAd(AdType::BANNER, this, {});
    MeasureBanner();
}

void AdsManager::MeasureBanner() {
    BannerSize = Facade::GetBannerHeight(true) / Screen::I().PixelsPerUnit();
    RefreshUI();
}

void AdsManager::HideBanner() {
    Facade::HideBanner();
}

void AdsManager::RefreshUI() {
    if (MapModuleBase* mode = AppStart::FindMapModule(GameType))
        mode->RefreshBottom();
}

} // namespace vistrel::maps
