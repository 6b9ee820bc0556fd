#include "shell/shop/FreeBoosters.h"

#include "core/base/ABTests.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "shell/ads/AdController.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/VideoPayouts.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIWindowBase.h"

namespace vistrel {
namespace {

enum RewardType { GlassReward = 1, TimerReward = 2 };
enum ScannerGain { ForMagnifiers = 1, ForVideos = 2 };

constexpr int magnifiersPerScanner = 2;
constexpr const char* timerADID = "timer";
constexpr const char* scannerADID = "scanner";

// Without the scanner; the template is laid out with it.
constexpr float space_2 = 20;
constexpr Vec2 size_2{428, 285};

constexpr bool ScannerIs(ScannerGain gain) {
    return ABTest_005::GetGainScanType() == gain;
}

} // namespace

void FreeBoosters::Wake() {
    m_GlassBtn = Field("m_GlassBtn");
    m_TimerBtn = Field("m_TimerBtn");
    m_ScannerBtn = Field("m_ScannerBtn");
    m_GlassBtn->Get<Button>()->onClick.Add(this, [this] { Ask(MagnifierVideo()); });
    m_TimerBtn->Get<Button>()->onClick.Add(this, [this] { Ask(TimerVideo()); });
    m_ScannerBtn->Get<Button>()->onClick.Add(this, [this] { FreePropsScannerBtnOnClick(); });
    AdManager::I().onVideoGranted.Add(this, [this](const IncentiveVideoMessage&) { RefreshScannerBtnText(); });
    EventRegister::MMEventStartListening<PropChangeEvent>(this);
    if constexpr (!ABTest_005::HaveScanFunction())
        LeaveOutScanner();
}

void FreeBoosters::LeaveOutScanner() const {
    m_ScannerBtn->SetActive(false);
    m_GlassBtn->SetSize(size_2);
    m_TimerBtn->SetSize(size_2);
    Field<HorizontalLayout>("m_FreeItemBtnList")->spacing = space_2;
}

void FreeBoosters::Show(PlAreaID area, AdjustHelper::ADEvent_Old event) {
    adEvent = std::move(event);
    GlassADID = PlReportHelper::GetGlassADIdByAreaID(area);
    hasAD = AdController::HasVideo();
    RefreshButtons();
    RefreshScannerBtnText();
    for (const VideoOffer& video : {MagnifierVideo(), TimerVideo()})
        video.ReportEvent("buttonShow");
    ReportOffers();
}

void FreeBoosters::Update() {
    timer += Time::UnscaledDelta();
    if (hasAD || timer <= pollSeconds)
        return;
    timer = 0;
    hasAD = AdController::HasVideo();
    if (hasAD) {
        RefreshButtons();
        ReportOffers();
    }
}

void FreeBoosters::OnMMEvent(const PropChangeEvent& event) {
    if (event.EventType == PropChangeEvent::ChangeGlass)
        RefreshScannerBtnText();
}

void FreeBoosters::RefreshButtons() const {
    m_GlassBtn->Child<Image>("free")->grey = !hasAD;
    m_TimerBtn->Child<Image>("free")->grey = !hasAD;
    m_ScannerBtn->Child<Image>("free")->grey = !hasAD && ScannerIs(ForVideos);
}

void FreeBoosters::RefreshScannerBtnText() const {
    Label& text = *m_ScannerBtn->Child<Label>("free/Row/Text");
    if constexpr (ScannerIs(ForMagnifiers)) {
        const int magnifiers = PropsHelper::GetProp_Glass();
        m_ScannerBtn->Child<Image>("free/Row/Icon")
            ->SetSprite(magnifiers >= magnifiersPerScanner ? "ui/magnifier" : "ui/icon_video");
        text.SetText(Concat(magnifiers, "/", magnifiersPerScanner));
    } else if (const int videos = ABTest_005::GetADForScannerTime(); ScannerIs(ForVideos) && videos >= 2) {
        text.SetText(Concat(VideoPayouts::ScannerVideosWatched(), "/", videos));
    } else {
        text.SetText(GameUtility::GetText("Free"));
    }
}

void FreeBoosters::ReportOffers() const {
    const int state = hasAD ? AdjustHelper::OfferedReady : AdjustHelper::OfferedNotReady;
    AdjustHelper::SendADEventNew(timerADID, state);
    AdjustHelper::SendADEventNew(GlassADID, state);
    if (ScannerIs(ForVideos))
        AdjustHelper::SendADEventNew(scannerADID, state);
}

void FreeBoosters::FreePropsScannerBtnOnClick() {
    if (ScannerIs(ForMagnifiers) && PropsHelper::GetProp_Glass() >= magnifiersPerScanner) {
        PropsHelper::ChangeProp_Glass(-magnifiersPerScanner);
        PropsHelper::AcquireProp({{.id = PropID::Scanner, .num = 1}});
        return;
    }
    VideoOffer video = ScannerIs(ForVideos) ? Video(AdDefine::AD_Scanner, scannerADID, TimerReward) : MagnifierVideo();
    video.contexts = {video.event->WithResult("onButtonClick")};
    video.event.reset(); // this button is not known to the older reports
    Ask(video);
}

VideoOffer FreeBoosters::MagnifierVideo() const {
    return Video(AdDefine::AD_ShopGlass, GlassADID, GlassReward);
}

VideoOffer FreeBoosters::TimerVideo() const {
    return Video(AdDefine::AD_ShopTimer, timerADID, TimerReward);
}

VideoOffer FreeBoosters::Video(int videoName, std::string adID, int rewardType) const {
    AdjustHelper::ADEvent_Old event = adEvent;
    event.reward_type = rewardType;
    event.reward_num = 1;
    return {.video = videoName, .adId = std::move(adID), .event = event};
}

void FreeBoosters::Ask(const VideoOffer& video) const {
    GetNode().Get<UIWindowBase>()->WatchAD = true;
    video.Ask();
}

} // namespace vistrel
