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
#include "engine/data/Record.h"
#include "engine/draw/Screen.h"
#include "host/MessageFlow.h"
#include "shell/ads/AdController.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/VideoPayouts.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

#include <ranges>

namespace vistrel {

template class ZuSingleton<AdManager>;

namespace {

// A phone stops our frames or takes our focus while an ad shows, so this much running in focus means that none does.
constexpr float answerLimitSeconds = 60;

constexpr std::string_view requestsKey = "UnpaidVideos";
// Of those that the host never answers.
constexpr size_t mostRequests = 30;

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

} // namespace

void AdManager::Initialize() {
    MessageFlow::Register(SystemDefine::IncentiveVideo, this, Schedulers::MainFramelet());
    MessageFlow::Register(SystemDefine::TableADCallback, this, Schedulers::MainFramelet());
    Screen::I().onFocus.Remove(this);
    Screen::I().onFocus.Add(this, [this](bool focused) { hasFocus = focused; });
    policy.Load();
    ReadRequests();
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

bool AdManager::ShowAdVideo(int videoName, std::string_view scene, std::vector<std::string> contexts,
                            VideoReward reward) {
    if (const auto found = registered.find(videoName); found != registered.end()) {
        reward = found->second.reward;
        if (found->second.showOnce)
            registered.erase(found);
    }
    const auto request =
        std::make_shared<VideoRequest>(VideoRequest{{videoName, std::move(contexts)}, std::move(reward)});
    if (flow || !policy.AllowsVideo(scene)) {
        ReportAdCall("cd", "video", TextMember(request->video.Context(0), "id"));
        return false;
    }
    std::erase_if(requests, [&](const auto& old) { return old->wasClosed && old->video.VideoName == videoName; });
    requests.push_back(request);
    const bool shown = BeginFlow({Kind::Video, videoName}, [&] { return AdController::ShowVideo(request->video); });
    if (!shown)
        std::erase(requests, request);
    SaveRequests();
    return shown;
}

void AdManager::OpenDecodeIncentiveVideo(int triggerId) {
    AdjustHelper::SendADEventNew(decodeTriggerAdId, AdjustHelper::Pressed);
    if (!ShowAdVideo(AdDefine::AD_DecodeTrigger, defaultAdScene, {AdjustHelper::GetADEventMsg(decodeTriggerAdId)},
                     {.show = [this, triggerId] { Invoke(decodeAdVideoCallBack, triggerId); }}))
        AdjustHelper::SendADEventNew(decodeTriggerAdId, AdjustHelper::NoAd);
}

void AdManager::OnVideoResult(bool granted, std::string_view text) {
    const std::optional<IncentiveVideoMessage> video = IncentiveVideoMessage::Parse(text);
    if (!video)
        return;
    const std::shared_ptr<VideoRequest> request = FindRequest(*video);
    if (flow && flow->kind == Kind::Video && flow->videoName == video->VideoName) {
        EndFlow();
        if (request)
            request->wasClosed = !granted; // but it may be granted yet
    }
    if (granted)
        std::erase(requests, request);
    SaveRequests();
    if (granted && request)
        Grant(*request);
    else if (granted)
        Debuger::LogWarning("Video ", video->VideoName, " was granted without a request");
}

// The host need not repeat the contexts. Then it is most likely the latest that it speaks of.
std::shared_ptr<AdManager::VideoRequest> AdManager::FindRequest(const IncentiveVideoMessage& answered) const {
    std::shared_ptr<VideoRequest> found;
    for (const auto& request : requests) {
        const bool isSame = request->video.Contexts == answered.Contexts;
        if (request->video.VideoName == answered.VideoName &&
            (isSame || !found || found->video.Contexts != answered.Contexts))
            found = request;
    }
    return found;
}

void AdManager::ReadRequests() {
    requests.clear();
    const Json saved = Json::Parse(KeyValueUtils::GetString(requestsKey)).value_or(Json());
    for (auto& video : FromJson<std::vector<IncentiveVideoMessage>>(saved))
        requests.push_back(std::make_shared<VideoRequest>(VideoRequest{std::move(video)}));
}

void AdManager::SaveRequests() const {
    std::vector<IncentiveVideoMessage> videos;
    for (const auto& request : requests | std::views::drop(std::max(requests.size(), mostRequests) - mostRequests))
        if (!request->wasClosed)
            videos.push_back(request->video);
    KeyValueUtils::SetString(requestsKey, ToJsonText(videos));
}

void AdManager::Grant(const VideoRequest& request) {
    const IncentiveVideoMessage& video = request.video;
    const VideoReward& reward = request.reward;
    PlayerDataHelper::AddVideoCount();
    Guard("a video's payout", [&] {
        if (reward.pay && reward.owner.IsAlive())
            Invoke(reward.pay);
        else
            VideoPayouts::I().Pay(video);
        Invoke(reward.show);
    });
    AdjustHelper::SendOccasion(Concat("video.", video.VideoName));
    onVideoGranted.Emit(video);
    UnaskedQueue::I().Add(this, [this] { return AfterVideoPurchasePackage(); });
}

void AdManager::ShowAdIns(std::string_view request, std::string_view scene,
                          std::function<void(bool shown)> continuation) {
    const Action goOnWithoutAd = [continuation] { Invoke(continuation, false); };
    if (flow && flow->kind == Kind::Interstitial)
        return flow->continuations.push_back(goOnWithoutAd);
    // Whoever goes on while a video is awaited need not wait for it: it pays however late it comes.
    if (flow || HasAdRemoval())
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

bool AdManager::AfterVideoPurchasePackage() {
    if (PlayerDataHelper::GetVideoTodayCount() < videosBeforeOffer) {
        KeyValueUtils::SetInt(offeredTodayKey, 0);
        return false;
    }
    if (KeyValueUtils::GetInt(offeredTodayKey) == 1)
        return false;
    KeyValueUtils::SetInt(offeredTodayKey, 1);

    using Offer = PurchaseWindowContextData;
    const bool hasAdRemoval = HasAdRemoval() || KeyValueUtils::HasKey(SystemDefine::SkuInfiniteGlass());
    const bool hasGlass = KeyValueUtils::HasKey(SystemDefine::HasInfiniteGlass);
    if (hasAdRemoval && hasGlass)
        return false;
    UICenterMasterManager::I().ShowWindow(WindowID_PurchaseWindow,
                                          Offer{.type = hasAdRemoval ? Offer::InfiniteGlass : Offer::Both});
    return true;
}

// Spares: nothing in the game calls these.
void AdManager::RegistVideoAction(int videoName, Owner owner, Action action, bool showOnce) {
    registered.insert_or_assign(videoName,
                                RegisteredReward{{.show = WhileAlive(std::move(owner), std::move(action))}, showOnce});
}

void AdManager::DeregisterVideoAction(int videoName) {
    registered.erase(videoName);
}

void AdManager::ShowADShortTermGoalWindow(int type) {
    if (type == 1 || type == 2) {
        const char* key = type == 1 ? SystemDefine::AD_SHORTGOAL_INTERSTITIAL : SystemDefine::AD_SHORTGOAL_INSPIRING;
        AddToCount(key, 1);
    }
    UnaskedQueue::I().Add(latestGoal.emplace(), [type] {
        UICenterMasterManager::I().ShowWindow(WindowID_ADShortTermGoalWindow,
                                              ADShortTermGoalWindowContextData{.type = type});
        return true;
    });
}

} // namespace vistrel
