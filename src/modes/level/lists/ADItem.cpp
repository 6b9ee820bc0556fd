#include "modes/level/lists/ADItem.h"

#include "core/content/ResourcesUtils.h"
#include "engine/ui/Image.h"
#include "modes/level/lists/CardLook.h"
#include "shell/ads/NativeAdView.h"

namespace vistrel {

void ADItem::Bind(int slot, const BlockAds::BlockAd* ad, ImageAssetPtr storedPicture) {
    id = slot;
    GetNode().GetOrAdd<NativeAdView>().SetAd(ad, std::move(storedPicture));
    Child("open")->SetActive(ad && IsSecureAddress(ad->link));
    SetNodeActive(true);
}

// The picture is kept under the ad's name, for the next time and for a start without a connection.
void ADItem::SetInfo(int slot, const std::string& name, const std::string& url) {
    const BlockAds::BlockAd ad{.pkg = name, .texts = {{"en", {name}}}};
    Bind(slot, &ad, ResourcesUtils::GetADImageAsset(name, IsSecureAddress(url) ? url : ""));
}

// The card may not have woken yet.
void ADItem::SetBg(bool showvice, int type) {
    Child("vicebg")->SetActive(showvice);
    if (type >= 0 && type <= static_cast<int>(CardLook::AdUnlock))
        Child<Image>("Face")->color = ColorOf(static_cast<CardLook>(type));
}

Vec2 DecodeADItem::BoxFor(Vec2 textureSize) {
    constexpr float squareTolerance = 20;
    if (std::abs(textureSize.x - textureSize.y) >= squareTolerance)
        return fixedSize;
    return textureSize * (fixedSize.y / textureSize.y);
}

void DecodeADItem::Wake() {
    showingImg = Child<Image>("picture");
}

// The picture may arrive at any time.
void DecodeADItem::LateUpdate() {
    if (showingImg->sprite)
        showingImg->GetNode().SetSize(BoxFor(showingImg->sprite->Size()));
}

} // namespace vistrel
