#include "shell/hub/facade/BigMapMiddlewareUtil.h"

#include "core/audio/AudioManager.h"
#include "core/base/Debuger.h"
#include "core/base/PlatformUtils.h"
#include "core/base/SystemDefine.h"
#include "core/reports/ABTestManager.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "engine/draw/Screen.h"
#include "host/NativeRecords.h"
#include "host/VexelAgent.h"
#include "host/text/I18n.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/TimedOffers.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {
namespace {

struct LanguageActions : Single<LanguageActions> {
    std::vector<std::pair<Owner, Action>> list;
};

float BottomInsetPixels() {
    ShareRectI notch;
    PlatformUtils::GetNotchScreenOffset(notch);
    return notch.Bottom;
}

} // namespace

// The screen

float BigMapMiddlewareUtil::RealWidth() {
    return SystemDefine::RealWidth();
}

float BigMapMiddlewareUtil::RealHeight() {
    return SystemDefine::RealHeight();
}

float BigMapMiddlewareUtil::GetBannerHeight(bool isOrigin) {
    const float gapPixels = Screen::I().IsWide() ? 0 : 30; // below a tray, but not below a column
    return PlatformUtils::GetBannerHeight(isOrigin) + (isOrigin ? BottomInsetPixels() + gapPixels : 0);
}

// Sound

BigMapMiddlewareUtil::AudioState BigMapMiddlewareUtil::GetAutioState() {
    const AudioManager& audio = AudioManager::I();
    return {!audio.GetMusicMuteState(), !audio.GetSoundMuteState(), !audio.GetShakeMuteState()};
}

void BigMapMiddlewareUtil::AddSwitchListener(Owner owner, std::function<void(bool, bool, bool)> listener) {
    AudioManager::I().AddSwitchListenerNormal(std::move(owner), std::move(listener));
}

void BigMapMiddlewareUtil::DoShake() {
    AudioManager::I().PlayVibrate();
}

// Texts

std::string BigMapMiddlewareUtil::GetTextStr(std::string_view key) {
    return GameUtility::GetText(key);
}

void BigMapMiddlewareUtil::AddLanguageChangeListener(Owner owner, Action refreshAction) {
    auto& list = LanguageActions::I().list;
    std::erase_if(list, [](const auto& entry) { return !entry.first.IsAlive(); });
    list.emplace_back(std::move(owner), std::move(refreshAction));
}

void BigMapMiddlewareUtil::RefreshText() {
    for (const auto& [owner, action] : std::vector(LanguageActions::I().list))
        if (owner.IsAlive())
            Guard("a language listener", action);
}

// Boosters

void BigMapMiddlewareUtil::AddPropChangeListener(int propID, Owner owner, Action action) {
    GameCenterController::I().AddPropChangeListener(PlAreaID::FindLarge, propID, std::move(owner), std::move(action));
}

int BigMapMiddlewareUtil::GetPropNum(int propId) {
    return PropsHelper::GetProp(propId);
}

int BigMapMiddlewareUtil::ChangePropNum(int propId, int num) {
    return PropsHelper::ChangeProp(propId, num);
}

int BigMapMiddlewareUtil::ChangeGlassNum(int num) {
    Debuger::Log("【Vexel】BigMap:获得放大镜数量:", num);
    return PropsHelper::ChangeProp_Glass(num);
}

// Purchases

bool BigMapMiddlewareUtil::HasFreeAD() {
    return PurchaseManager::HasTakeOutAd();
}

bool BigMapMiddlewareUtil::HasInfiniteGlass() {
    return PropsHelper::HasInfiniteGlass();
}

void BigMapMiddlewareUtil::FreeADBtnOnClick(Owner owner, Action boughtAction) {
    if (boughtAction)
        PurchaseManager::I().RegisterPurchaseAction(SystemDefine::SkuTakeoutad(), std::move(owner),
                                                    std::move(boughtAction));
    VexelAgent::SendMessage(SystemDefine::PurchaseCode, 0, GetPurchaseEvent());
}

std::string BigMapMiddlewareUtil::GetPurchaseEvent() {
    constexpr int mapsChannel = 4;
    return AdjustHelper::PurchaseEvent{.order_id = SystemDefine::SkuTakeoutad(),
                                       .channel = mapsChannel,
                                       .product_id = "100001",
                                       .product_num = "1",
                                       .num_before = HasFreeAD() ? "1" : "0"}
        .ToText();
}

// The timed offer

float BigMapMiddlewareUtil::GetLimitTimeADInterval(int showCount) {
    return TimeOfOffer(OfferTables::I().glassInfo.value_or(OfferTable()), showCount);
}

int BigMapMiddlewareUtil::GetLimitTimeRewardNum(float showTime) {
    constexpr float generousSeconds = 120;
    const std::optional<OfferTable>& table = OfferTables::I().glassInfo;
    if (!table) {
        const int count = showTime < generousSeconds ? 2 : 1;
        Debuger::LogC(Format("未找到限时道具配置文件,根据时间:{0} 返回数量:{1}", showTime, count), 3);
        return count;
    }
    const PriceDiscriminateInfo* offer =
        FindOffer(*table, showTime, PlayerDataHelper::GetPurchaseTotalCount(), PlayerDataHelper::GetVideoTotalCount());
    return offer ? offer->itemNum : 1;
}

// Experiments, ads and analytics

BigMapMiddlewareUtil::AbTestOption BigMapMiddlewareUtil::GetTarAbTestOption(std::string_view abTestKey) {
    const std::string letter = ABTestManager::I().GetOption(abTestKey);
    const bool isKnown = letter.size() == 1 && letter >= "A" && letter <= "G";
    return isKnown ? static_cast<AbTestOption>(letter[0] - 'A') : AbTestOption::A;
}

void BigMapMiddlewareUtil::HideBanner() {
    AdManager::I().HideBanner();
}

void BigMapMiddlewareUtil::TrackEvent(EventEndPoint endPoint, std::string_view key, Json::Members parameters) {
    Debuger::LogC(Format("TrackEvent : {0} :{1}", endPoint, key));
    if (endPoint == EventEndPoint::ADJUST)
        AdjustHelper::SendMessage(key);
    else if (endPoint == EventEndPoint::PL)
        PlReportHelper::SendCommonMessage(key, std::move(parameters));
}

// Spares: nothing in the game calls these.
bool BigMapMiddlewareUtil::IsWidthScaler() {
    return SystemDefine::IsWidthScaler();
}

float BigMapMiddlewareUtil::GetOffsetBottom(float) {
    constexpr float bottomBar = 700;
    return BottomInsetPixels() + bottomBar;
}

Rect BigMapMiddlewareUtil::GetSaveArea() {
    return VexelAgent::GetNotchScreenOffset();
}

void BigMapMiddlewareUtil::RemoveSwitchListener(const Owner& owner) {
    AudioManager::I().RemoveSwitchListenerNormal(owner);
}

std::string BigMapMiddlewareUtil::GetFont() {
    const bool isThai = I18n::I().CurrentLanguage() == SystemLanguage::Thai;
    return isThai ? GameCenterController::thaiFont : GameCenterController::originFont;
}

void BigMapMiddlewareUtil::RemoveLanguageChangeListener(const Owner& owner) {
    auto& list = LanguageActions::I().list;
    if (const auto found = std::ranges::find(list, owner, &std::pair<Owner, Action>::first); found != list.end())
        list.erase(found);
}

void BigMapMiddlewareUtil::RemovePropChangeListener() {
    GameCenterController::I().RemovePropChangeListener(PlAreaID::FindLarge);
}

bool BigMapMiddlewareUtil::HasAd(AdType type) {
    switch (type) {
    case AdType::VIDEO:
        return VexelAgent::HasIncentiveVideo();
    case AdType::INTERSTITIAL:
        return VexelAgent::HasInterstitial();
    case AdType::BANNER:
        return VexelAgent::HasBanner();
    default:
        return false;
    }
}

} // namespace vistrel
