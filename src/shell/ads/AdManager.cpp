#include "shell/ads/AdManager.h"

#include "core/audio/AudioManager.h"
#include "core/base/Counts.h"
#include "core/base/Debuger.h"
#include "core/base/HostText.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/ReportSink.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "host/MessageFlow.h"
#include "shell/ads/AdController.h"
#include "shell/ads/VideoPayouts.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {

namespace {

// A phone stops our frames or takes our focus while an ad shows, so this much running in focus means that none does.
constexpr float answerLimitSeconds = 60;
// Long enough for a list of levels to have done the unlocking itself.
constexpr float unlockCheckSeconds = 1;

constexpr int videosBeforeOffer = 3;
constexpr std::string_view offeredTodayKey = "todayPurchasePackageShowed";
constexpr std::string_view decodeTriggerAdId = "decode_trigger";

std::string TextMember(std::string_view json, std::string_view name) {
    return Json::Parse(json).value_or(Json())[name].AsString();
}

void ReportAdCall(std::string_view flags, std::string_view adType, std::string_view adId) {
    const Json report = Json::Object({{"flags", flags}, {"ad_type", adType}, {"ad_id", adId}});
    ReportSink::PostText(SystemDefine::AdCallReport, 0, report.Dump());
}

Routine WaitWhileShown(std::vector<WindowID> windows, int maxSteps) {
    const auto isShown = [](WindowID id) { return UICenterMasterManager::I().HasWindowShown(id); };
    for (int step = 0; step < maxSteps && std::ranges::any_of(windows, isShown); ++step)
        co_await Seconds{0.5};
}

// The offer must not hide what the video has earned.
Routine OfferAfterReward(AdManager& ads) {
    co_await WaitUntil([] { return !UICenterMasterManager::I().HasWindowShown(WindowID_AcquireItem); });
    ads.AfterVideoPurchasePackage();
}

} // namespace

void AdManager::Initialize() {
    MessageFlow::Register(SystemDefine::IncentiveVideo, this, Schedulers::MainFramelet());
    MessageFlow::Register(SystemDefine::TableADCallback, this, Schedulers::MainFramelet());
    Screen::I().onFocus.Remove(this);
    Screen::I().onFocus.Add(this, [this](bool focused) { hasFocus = focused; });
    policy.Load();
}

void AdManager::OnMessageReceived(const Message& msg) {
    if (msg.Key == SystemDefine::IncentiveVideo)
        OnVideoResult(msg.State != 0, HostText(msg));
    else if (flow && flow->kind == Kind::Interstitial)
        EndFlow();
}

void AdManager::Update() {
    if (!flow || !hasFocus)
        return;
    flow->waitedSeconds += Time::UnscaledDelta();
    if (flow->waitedSeconds >= answerLimitSeconds) {
        Debuger::LogWarning("The host never ended its ad");
        EndFlow();
    }
}

// The flow stands before the host is asked, because a host may answer from inside the call.
bool AdManager::BeginFlow(Flow started, const std::function<bool()>& show) {
    flow = std::move(started);
    if (!show()) {
        flow.reset();
        return false;
    }
    if (flow && !std::exchange(flow->silenced, true))
        AudioManager::I().OnPauseBtnClick();
    return true;
}

// The one way out of a flow that has shown an ad.
void AdManager::EndFlow() {
    const Flow ended = *std::exchange(flow, std::nullopt);
    if (ended.kind == Kind::Video)
        policy.NoteVideo();
    else
        policy.NoteInterstitial();
    if (ended.silenced)
        Guard("the sound after an ad", [] { AudioManager::I().OnResumeBtnClick(); });
    for (const Action& continuation : ended.continuations)
        Guard("what follows an ad", continuation);
}

void AdManager::RegistVideoAction(int videoName, Owner owner, Action action, bool showOnce) {
    videoActions.insert_or_assign(videoName, VideoAction{std::move(owner), std::move(action), showOnce});
}

void AdManager::DeregisterVideoAction(int videoName) {
    videoActions.erase(videoName);
}

bool AdManager::ShowAdVideo(int videoName, std::string_view scene, std::vector<std::string> contexts) {
    const IncentiveVideoMessage video{videoName, std::move(contexts)};
    if (flow || !policy.AllowsVideo(scene)) {
        ReportAdCall("cd", "video", TextMember(video.Context(0), "id"));
        return false;
    }
    const bool wasUnpaid = !unpaidVideos.insert(videoName).second;
    const bool shown = BeginFlow({Kind::Video, videoName}, [&] { return AdController::ShowVideo(video); });
    if (!shown && !wasUnpaid)
        unpaidVideos.erase(videoName);
    return shown;
}

void AdManager::OpenDecodeIncentiveVideo(int triggerId) {
    AdjustHelper::SendADEventNew(decodeTriggerAdId, AdjustHelper::Pressed);
    if (!flow)
        RegistVideoAction(
            AdDefine::AD_DecodeTrigger, this, [this, triggerId] { Invoke(decodeAdVideoCallBack, triggerId); }, true);
    if (!ShowAdVideo(AdDefine::AD_DecodeTrigger, defaultAdScene, {AdjustHelper::GetADEventMsg(decodeTriggerAdId)}))
        AdjustHelper::SendADEventNew(decodeTriggerAdId, AdjustHelper::NoAd);
}

// A grant pays even after its flow has ended, but only one does for each request.
void AdManager::OnVideoResult(bool granted, std::string_view text) {
    const std::optional<IncentiveVideoMessage> video = IncentiveVideoMessage::Parse(text);
    if (!video)
        return;
    if (flow && flow->kind == Kind::Video && flow->videoName == video->VideoName)
        EndFlow();
    if (!granted)
        return;
    if (unpaidVideos.erase(video->VideoName) > 0)
        Grant(*video);
    else
        Debuger::LogWarning("Video ", video->VideoName, " was granted without a request");
}

void AdManager::Grant(const IncentiveVideoMessage& video) {
    PlayerDataHelper::AddVideoCount();
    RunVideoAction(video.VideoName);
    Guard("a video's payout", [&] { VideoPayouts::Pay(video.VideoName); });
    onVideoGranted.Emit(video);
    tween::Delay(this, unlockCheckSeconds, [video] { VideoPayouts::UnlockLevelIfStillLocked(video); }).SetUnscaled();
    StartRoutine(OfferAfterReward(*this));
}

void AdManager::RunVideoAction(int videoName) {
    const auto found = videoActions.find(videoName);
    if (found == videoActions.end())
        return;
    const VideoAction registered = found->second; // a copy, since it may register and remove actions
    if (registered.showOnce || !registered.owner.IsAlive())
        videoActions.erase(found);
    if (registered.owner.IsAlive())
        Guard("a video's action", [&] { Invoke(registered.action); });
    else
        Debuger::LogWarning("The window of video ", videoName, " has gone");
}

void AdManager::ShowAdIns(std::string_view request, std::string_view scene,
                          std::function<void(bool shown)> continuation) {
    const Action goOnWithoutAd = [continuation] { Invoke(continuation, false); };
    if (flow)
        return flow->continuations.push_back(goOnWithoutAd);
    if (HasAdRemoval())
        return goOnWithoutAd();

    const bool allowed = policy.AllowsInterstitial(scene);
    const bool ready = allowed && AdController::HasInterstitial();
    ReportAdCall(ready ? "has_ad" : allowed ? "no_ad" : "cd", "interstitial", TextMember(request, "ad_id"));

    Flow interstitial{Kind::Interstitial};
    interstitial.continuations.push_back([continuation] { Invoke(continuation, true); });
    if (!ready || !BeginFlow(std::move(interstitial), [&] { return AdController::ShowInterstitial(request); }))
        goOnWithoutAd();
}

void AdManager::ShowBanner(std::string_view message, std::string_view scene) {
    if (!HasAdRemoval() && policy.For(scene).banner)
        AdController::ShowBanner(message);
}

void AdManager::HideBanner() {
    Debuger::Log("HideBanner");
    AdController::HideBanner();
}

bool AdManager::HasAdRemoval() {
    return KeyValueUtils::HasKey(SystemDefine::HasTakeoutAD);
}

void AdManager::AfterVideoPurchasePackage() {
    if (PlayerDataHelper::GetVideoTodayCount() < videosBeforeOffer)
        return KeyValueUtils::SetInt(offeredTodayKey, 0);
    if (KeyValueUtils::GetInt(offeredTodayKey) == 1 || !offerGate.IsOpen())
        return;
    KeyValueUtils::SetInt(offeredTodayKey, 1);

    using Offer = PurchaseWindowContextData;
    const bool ownsPart = HasAdRemoval() || KeyValueUtils::HasKey(SystemDefine::SkuInfiniteGlass());
    if (ownsPart && KeyValueUtils::HasKey(SystemDefine::HasInfiniteGlass))
        return;
    UICenterMasterManager::I().ShowWindow(WindowID_PurchaseWindow,
                                          Offer{.type = ownsPart ? Offer::InfiniteGlass : Offer::Both});
}

void AdManager::ShowADShortTermGoalWindow(int type) {
    goalOpening.Stop();
    if (type == 1 || type == 2) {
        const char* key = type == 1 ? SystemDefine::AD_SHORTGOAL_INTERSTITIAL : SystemDefine::AD_SHORTGOAL_INSPIRING;
        AddToCount(key, 1);
    }
    goalOpening = StartRoutine(OpenShortTermGoal(type));
}

Routine AdManager::OpenShortTermGoal(int type) {
    const std::vector<WindowID> loading{WindowID_Load, WindowID_PVPLoad, WindowID_MuseumLoadWindow};
    const std::vector<WindowID> reward{WindowID_AcquireItem};
    co_await Seconds{1};
    if (!offerGate.IsOpen())
        co_return;
    co_await WaitWhileShown(loading, 10);
    co_await WaitWhileShown(reward, 20);
    UICenterMasterManager::I().ShowWindow(WindowID_ADShortTermGoalWindow,
                                          ADShortTermGoalWindowContextData{.type = type});
}

} // namespace vistrel
