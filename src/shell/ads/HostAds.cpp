#include "shell/ads/HostAds.h"

#include "core/base/Debuger.h"
#include "engine/data/Files.h"
#include "engine/data/Record.h"
#include "shell/ads/BlockAds.h"

namespace vistrel {

template <class F> void Describe(F& f, ADData& r) {
    f("position", r.position);
    f("name", r.name);
    f("pkg", r.pkg);
    f("image", r.image);
}

template <class F> void Describe(F& f, MsgAd& r) {
    f("tag", r.tag);
    f("adList", r.adList);
}

template <class F> void Describe(F& f, MsgAdUpdate& r) {
    f("tag", r.tag);
    f("adInfo", r.adInfo);
}

namespace {

template <class T> std::optional<T> ParseOrWarn(std::string_view text) {
    std::optional<T> record = ParseRecord<T>(text);
    if (!record)
        Debuger::LogWarning("The host's house ads are unreadable");
    return record;
}

void DropUnsafeImage(ADData& ad) {
    if (!IsSecureAddress(ad.image) && !files::IsPlainName(ad.image))
        ad.image.clear();
}

} // namespace

std::optional<MsgAd> MsgAd::Parse(std::string_view text) {
    std::optional<MsgAd> message = ParseOrWarn<MsgAd>(text);
    if (message)
        std::ranges::for_each(message->adList, DropUnsafeImage);
    return message;
}

std::string MsgAd::ToText() const {
    return ToJsonText(*this);
}

std::optional<MsgAdUpdate> MsgAdUpdate::Parse(std::string_view text) {
    std::optional<MsgAdUpdate> message = ParseOrWarn<MsgAdUpdate>(text);
    if (message && message->adInfo)
        DropUnsafeImage(*message->adInfo);
    return message;
}

} // namespace vistrel
