#pragma once

#include "core/base/ZuSingleton.h"
#include "engine/base/Signal.h"
#include "engine/motion/Routine.h"
#include "host/MessageCallback.h"
#include "shell/ads/AdPolicy.h"
#include "shell/ads/IncentiveVideo.h"

#include <map>
#include <memory>

namespace vistrel {

// Shows the host's ads, one at a time, and pays rewarded videos out. Whatever the host does, a flow ends: the sound
// comes back, an interstitial's continuation runs once, and a video pays at most once for each request.
class AdManager : public ZuSingleton<AdManager>, public IMessageCallback {
public:
    // Before any window listens to the host, so that payouts come first.
    void Initialize();

    // Buttons ask through a VideoOffer. False when pacing refuses, another ad is showing or the host has no video.
    bool ShowAdVideo(int videoName, std::string_view scene = defaultAdScene, std::vector<std::string> contexts = {},
                     VideoReward reward = {});
    // Every grant, once and with the contexts of its request, after it was paid. Listen here, not to the host, which
    // may repeat itself.
    Signal<const IncentiveVideoMessage&> onVideoGranted;

    // A video for a trigger of a decode scene; its grant calls the receiver with the trigger's id.
    void OpenDecodeIncentiveVideo(int triggerId);
    std::function<void(int)> decodeAdVideoCallBack; // wrap it in WhileAlive

    // Most callers go through TableADHelper. `shown` tells the continuation whether there was an ad.
    void ShowAdIns(std::string_view request, std::string_view scene, std::function<void(bool shown)> continuation);
    // Seconds between automatic interstitials; 0 for never.
    int GetInsAutoCd(std::string_view scene) { return policy.For(scene).insAutoCd; }

    void ShowBanner(std::string_view message, std::string_view scene = defaultAdScene);
    void HideBanner();

    // From the third video of a day on, offers what the player does not own yet, once a day. False when it does not.
    bool AfterVideoPurchasePackage();

    bool IsShowingAd() const { return flow.has_value(); }
    static bool HasAdRemoval();

    void OnMessageReceived(const Message& msg) override;
    void Update() override;

    // Spares: nothing in the game calls these.

    // Counts an ad of that type (1 interstitial, 2 video), and shows the goal in its turn.
    void ShowADShortTermGoalWindow(int type);
    // What follows on the next requests of that code, or only on the next one, refused or not. What their row in
    // VideoPayouts gives comes besides. The game itself has no need of it, since its requests come with their reward.
    void RegistVideoAction(int videoName, Owner owner, Action action, bool showOnce = false);
    void DeregisterVideoAction(int videoName);

private:
    enum class Kind { Video, Interstitial };

    struct Flow {
        Kind kind;
        int videoName = 0;
        bool silenced = false;
        float waitedSeconds = 0;
        std::vector<Action> continuations; // of the interstitials that wait for its end
    };

    struct RegisteredReward {
        VideoReward reward;
        bool showOnce;
    };

    // Waits until a grant pays it, however late that comes. The preferences keep it over a restart, without its reward.
    struct VideoRequest {
        IncentiveVideoMessage video;
        VideoReward reward;
        bool wasClosed = false; // the host has ended it without a grant
    };

    bool BeginFlow(Flow started, const std::function<bool()>& show);
    void EndFlow();
    void OnVideoResult(bool granted, std::string_view text);
    void ReadRequests();
    void SaveRequests() const;
    std::shared_ptr<VideoRequest> FindRequest(const IncentiveVideoMessage& answered) const;
    void Grant(const VideoRequest& request);

    AdPolicy policy;
    std::optional<Flow> flow;
    std::map<int, RegisteredReward> registered;
    std::vector<std::shared_ptr<VideoRequest>> requests;
    std::optional<Object> latestGoal; // owns the goal's turn, so that a newer one takes its place
    bool hasFocus = true;
};
extern template class ZuSingleton<AdManager>;

} // namespace vistrel
