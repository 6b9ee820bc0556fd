#include "shell/ads/LimitTimeAD.h"

#include "core/base/Debuger.h"
#include "core/base/PropConfig.h"
#include "engine/base/Time.h"
#include "engine/data/Settings.h"
#include "engine/scene/Node.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/ads/AdController.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/BlockAdManager.h"
#include "shell/ads/VideoPayouts.h"
#include "shell/player/PlayerDataHelper.h"

namespace vistrel {

namespace {

constexpr float staySeconds = 7.5f;
constexpr float slideSeconds = 0.35f;
constexpr float slideUnits = 300; // from beyond the left edge

std::span<const PriceDiscriminateInfo> TableOf(int type) {
    const auto& table = type == LimitTimeAD::Scanners ? OfferTables::I().scannerInfo : OfferTables::I().glassInfo;
    return table ? std::span(*table) : std::span<const PriceDiscriminateInfo>();
}

} // namespace

void LimitTimeAD::Wake() {
    m_badge = Child("badge");
    m_icon = Child<Image>("badge/icon");
    m_count = Child<Label>("badge/take/count");
    m_timeLeft = Child<Image>("badge/track/timeLeft");
    Child<Button>("badge")->onClick.Add(this, [this] { OnClick(); });
}

void LimitTimeAD::Init(int type, Owner window, Action stopOffering) {
    rewardType = type;
    shownCount = 0;
    foundNoVideo = false;
    showedHuawei = false;
    onNoVideo = WhileAlive(std::move(window), [stopOffering] { Invoke(stopOffering); });
    Hide();
}

bool LimitTimeAD::Tick(float& timer, std::string_view levelContext, const AdjustHelper::ADEvent_Old& adEvent) {
    if (!canCountDown)
        return true;
    timer += Time::Delta();
    if (timer <= ADIntervalTime())
        return true;

    Debuger::Log("Vexel:限时道具可展示");
    if (const int count = RewardCount(rewardType, timer); count > 0) {
        Show(levelContext, adEvent, {}, count);
        return !foundNoVideo;
    }
    AddShowTime(1);
    return CanShow();
}

float LimitTimeAD::ADIntervalTime() const {
    return TimeOfOffer(TableOf(rewardType), shownCount);
}

// Past the table's end the last row would fit for ever, and the offer would come back the moment it left.
int LimitTimeAD::RewardCount(int ofType, float seconds) const {
    const PriceDiscriminateInfo* row = FindOffer(TableOf(ofType), seconds, PlayerDataHelper::GetPurchaseTotalCount(),
                                                 PlayerDataHelper::GetVideoTotalCount());
    return row && CanShow() ? row->itemNum : 0;
}

bool LimitTimeAD::CanShow() const {
    return static_cast<size_t>(shownCount) < TableOf(rewardType).size();
}

void LimitTimeAD::Show(std::string_view levelContext, const AdjustHelper::ADEvent_Old& adEvent, Action onClick,
                       int count) {
    foundNoVideo = !AdController::HasVideo();
    if (foundNoVideo)
        return Invoke(onNoVideo);
    AddShowTime(1);
    if (!IsRunning())
        return;
    offer = {std::string(levelContext), adEvent, std::move(onClick), count};
    Video().ReportShown();
    SlideIn();
}

void LimitTimeAD::SlideIn() {
    Hide();
    canCountDown = false;
    m_icon->SetSprite(rewardType == Scanners ? "ui/scanner" : "ui/magnifier");
    m_count->SetText(Concat("+", offer.count));
    m_timeLeft->fillAmount = 1;
    m_badge->SetX(-slideUnits);
    m_badge->SetActive(true);
    stay = tween::Sequence(this)
               .Append(tween::MoveX(*m_badge, 0, slideSeconds).SetEase(Ease::OutBack))
               .Append(tween::Fill(*m_timeLeft, 0, staySeconds).SetEase(Ease::Linear))
               .Append(tween::MoveX(*m_badge, -slideUnits, slideSeconds).SetEase(Ease::InBack))
               .OnComplete([this] { Hide(); });
}

void LimitTimeAD::Hide() {
    stay.Kill();
    canCountDown = true;
    if (m_badge)
        m_badge->SetActive(false);
}

void LimitTimeAD::OnClick() {
    Hide();
    Video().Ask();
    Invoke(offer.onClick);
}

VideoOffer LimitTimeAD::Video() const {
    const bool isScanner = rewardType == Scanners;
    return {.video = AdDefine::AD_TimedOffer,
            .adId = isScanner ? "limittime_scanner" : "limittime_magnitier",
            .event = offer.adEvent,
            .contexts = {offer.levelContext, Concat(isScanner ? PropID::Scanner : PropID::Glass), Concat(offer.count)}};
}

void LimitTimeAD::Pay(const IncentiveVideoMessage& video) {
    constexpr size_t boosterContext = 3; // behind the name, the event and the level
    VideoPayouts::GiveBooster(ParseInt(video.Context(boosterContext)).value_or(0),
                              ParseInt(video.Subject()).value_or(0), video.VideoName);
}

void LimitTimeAD::ForceShowReward(int type) {
    showedHuawei = true;
    const Json::Array& channels = Settings::I()["ads.forcedOfferChannels"].Items();
    if (std::ranges::count(channels, Json(BlockAdManager::I().Channel())) > 0)
        Show({}, {.type = 1, .type_sub = type, .channel = 4}, {}, 1);
}

// Spares: nothing in the game calls these.
int LimitTimeAD::GetGlassNum(float seconds) const {
    return RewardCount(Magnifiers, seconds);
}

int LimitTimeAD::GetScannerNum(float seconds) const {
    return RewardCount(Scanners, seconds);
}

} // namespace vistrel
