#pragma once

#include "core/base/SystemDefine.h"
#include "engine/scene/Component.h"
#include "host/MessageFlow.h"

namespace vistrel {

// Spares: nothing in the game uses these.

// Answers the questions about ads and online parameters where there is no host.
class IFakeAgentAds {
public:
    virtual bool OnHasBanner() = 0;
    virtual void OnShowBanner(const Message& message) = 0;
    virtual void OnHideBanner(const Message& message) = 0;
    virtual float OnGetBannerHeight(bool percentage) = 0;
    virtual bool OnHasInterstitial() = 0;
    virtual void OnShowInterstitial(const Message& message) = 0;
    virtual bool OnHasIncentiveVideo() = 0;
    virtual std::optional<Message> OnShowIncentiveVideo(const Message& message) = 0;
    virtual std::string OnGetOnlineParam(std::string_view key) = 0;

protected:
    ~IFakeAgentAds() = default;
};

// Has every ad and shows none. The game does not install it: the desk host answers instead.
class FakeAD : public Component, public IFakeAgentAds {
public:
    bool OnHasBanner() override { return true; }
    void OnShowBanner(const Message&) override {}
    void OnHideBanner(const Message&) override {}
    float OnGetBannerHeight(bool percentage) override { return percentage ? 0.1f : 10; }
    bool OnHasInterstitial() override { return true; }
    // As if it had been closed at once.
    void OnShowInterstitial(const Message&) override { MessageFlow::SendMessage(SystemDefine::TableADCallback, 1); }
    bool OnHasIncentiveVideo() override { return true; }
    std::optional<Message> OnShowIncentiveVideo(const Message&) override { return std::nullopt; }
    std::string OnGetOnlineParam(std::string_view) override { return {}; }
};

} // namespace vistrel
