#include "shell/ads/BlockAdManager.h"

#include "core/base/Debuger.h"
#include "core/config/LevelStore.h"
#include "engine/data/Settings.h"
#include "engine/io/Http.h"
#include "engine/io/Resources.h"
#include "host/text/I18n.h"
#include "shell/ads/AdFilter.h"

namespace vistrel {

namespace {

constexpr std::string_view tablePath = "Configs/BlockAds";
constexpr size_t listSizeLimit = 1 << 20;

Json ShippedList() {
    return Json::ParseOrLog(Resources::I().Read(tablePath).value_or("{}"), tablePath);
}

std::string Country() {
    const std::vector<Locale>& locales = SystemLocales::I().list;
    return locales.empty() ? "" : locales.front().Region;
}

} // namespace

void BlockAdManager::StartLoadAds() {
    if (loading)
        return;
    std::string url = Settings::I()["houseAds.url"].AsString();
    if (!IsSecureAddress(url))
        return Accept(ShippedList());
    // One id stands for the game at all its services.
    url +=
        Concat(url.find('?') == std::string::npos ? '?' : '&', "appId=", Settings::I()["giftCodes.appId"].AsString());

    loading = true;
    Http::I().Send(this, {.url = url, .sizeLimit = listSizeLimit}, [this](const HttpReply& reply) {
        loading = false;
        Json sent = reply.Succeeded() ? Json::Parse(reply.body).value_or(Json()) : Json();
        if (!sent.IsObject())
            Debuger::LogWarning("No list of house ads came; status ", reply.status);
        Accept(sent.IsObject() ? std::move(sent) : ShippedList());
    });
}

void BlockAdManager::SetChannel(std::string name) {
    Debuger::Log("App channel: ", name);
    channel = std::move(name);
    PickAds();
}

void BlockAdManager::Accept(Json newList) {
    list = std::move(newList);
    PickAds();
}

void BlockAdManager::PickAds() {
    const AdFilter filter({{"lang", std::string(I18n::I().CurrentLanguageExtend().tag)},
                           {"country", Country()},
                           {"channel", channel},
                           {"version", Settings::I()["houseAds.appVersion"].AsString()},
                           {"level", Concat(LevelStore::I().GetPassedLevelCount())}});
    Ads = BlockAds::Read(list, filter);
    adsReady = !Ads.IsEmpty();
}

} // namespace vistrel
