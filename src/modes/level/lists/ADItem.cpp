#include "modes/level/lists/ADItem.h"

#include "shell/ads/NativeAdView.h"

namespace vistrel {

void ADItem::Bind(int slot, const BlockAds::BlockAd* ad) {
    id = slot;
    GetNode().GetOrAdd<NativeAdView>().SetAd(ad);
    Child("open")->SetActive(ad && IsSecureAddress(ad->link));
    SetNodeActive(true);
}

// The picture stays in memory, so nothing that the host says ever names a file.
void ADItem::SetInfo(int slot, const std::string& name, const std::string& url) {
    const BlockAds::BlockAd ad{.pkg = name, .image = IsSecureAddress(url) ? url : "", .texts = {{"en", {name}}}};
    Bind(slot, &ad);
}

} // namespace vistrel
