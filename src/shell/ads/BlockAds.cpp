#include "shell/ads/BlockAds.h"

#include "core/base/Debuger.h"
#include "engine/base/Random.h"
#include "engine/data/Record.h"
#include "host/text/I18n.h"
#include "shell/ads/AdFilter.h"

namespace vistrel {

template <class F> void Describe(F& f, BlockAds::Texts& r) {
    f("Caption", r.Caption);
}

template <class F> void Describe(F& f, BlockAds::BlockAd& r) {
    f("pkg", r.pkg);
    f("image", r.image);
    f("link", r.link);
    f("filter", r.filter);
    f("texts", r.texts);
}

namespace {

constexpr int maxSlots = 10'000; // keeps the sums of a nonsensical list in range

bool IsForPlayer(const BlockAds::BlockAd& ad, const AdFilter& filter) {
    std::string problem;
    if (!IsSecureAddress(ad.link))
        problem = "its link is not https";
    else if (ad.image.empty())
        problem = "it has no picture";
    else if (const std::optional<bool> matches = filter.Matches(ad.filter, &problem))
        return *matches;
    Debuger::LogWarning("The house ad ", ad.pkg, " is left out: ", problem);
    return false;
}

} // namespace

bool IsSecureAddress(std::string_view address) {
    return address.starts_with("https://");
}

BlockAds::Texts BlockAds::BlockAd::CurrentLocale() const {
    const std::string_view tag = I18n::I().CurrentLanguageExtend().tag;
    for (const std::string_view locale : {tag, tag.substr(0, tag.find('-')), std::string_view("en")})
        if (const auto found = texts.find(std::string(locale)); found != texts.end())
            return found->second;
    return {};
}

BlockAds BlockAds::Read(const Json& list, const AdFilter& filter) {
    BlockAds result;
    result.Offset = std::clamp(list["offset"].AsInt(), 0, maxSlots);
    result.Interval.min = std::clamp(list["interval"].At(0).AsInt(), 1, maxSlots);
    result.Interval.max = std::clamp(list["interval"].At(1).AsInt(), result.Interval.min, maxSlots);
    FromJson(list["ads"], result.ads);
    std::erase_if(result.ads, [&](const BlockAd& ad) { return !IsForPlayer(ad, filter); });
    return result;
}

const BlockAds::BlockAd* BlockAds::Next() {
    return ads.empty() ? nullptr : &ads[next++ % ads.size()];
}

int BlockAds::NextIndex(int index) const {
    return index + Random::Range(Interval.min, Interval.max + 1);
}

} // namespace vistrel
