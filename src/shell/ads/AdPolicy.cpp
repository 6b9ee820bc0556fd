#include "shell/ads/AdPolicy.h"

#include "core/base/TryHost.h"
#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/data/Record.h"
#include "engine/io/Resources.h"
#include "shell/ads/IncentiveVideo.h"
#include "shell/hub/OnlineParaManager.h"

namespace vistrel {

template <class F> void Describe(F& f, AdPolicy::Rule& r) {
    f("videoCd", r.videoCd);
    f("insCd", r.insCd);
    f("insAutoCd", r.insAutoCd);
    f("banner", r.banner);
}

namespace {

constexpr std::string_view tablePath = "Configs/AdPolicy";

bool HasCooledDown(std::optional<double> last, int seconds) {
    return !last || Clock::I().SteadySeconds() - *last >= seconds;
}

} // namespace

void AdPolicy::Load() {
    scenes = Json::ParseOrLog(Resources::I().Read(tablePath).value_or("{}"), tablePath);
    hasOverlay = false;
    FetchOverlay();
}

// The host may get its parameters at any time after the start.
void AdPolicy::FetchOverlay() {
    if (hasOverlay)
        return;
    const std::string onlineText =
        TryHost("the ad policy", [] { return OnlineParaManager::GetParam("AdPolicy_OnlinePara"); });
    if (onlineText.empty())
        return;
    hasOverlay = true;
    if (const std::optional<Json> online = Json::Parse(onlineText); online && online->IsObject())
        scenes.Overlay(*online);
    else
        Log::Warning("The online ad policy is unreadable");
}

AdPolicy::Rule AdPolicy::For(std::string_view scene) {
    FetchOverlay();
    Rule rule;
    FromJson(scenes[defaultAdScene], rule);
    FromJson(scenes[scene], rule);
    return rule;
}

bool AdPolicy::AllowsVideo(std::string_view scene) {
    return HasCooledDown(lastVideo, For(scene).videoCd);
}

bool AdPolicy::AllowsInterstitial(std::string_view scene) {
    return HasCooledDown(lastInterstitial, For(scene).insCd);
}

void AdPolicy::NoteVideo() {
    lastVideo = Clock::I().SteadySeconds();
}

void AdPolicy::NoteInterstitial() {
    lastInterstitial = Clock::I().SteadySeconds();
}

} // namespace vistrel
