#pragma once

#include "core/content/Assets.h"
#include "engine/scene/Component.h"
#include "shell/ads/BlockAds.h"

namespace vistrel {

class Image;
class Label;

// A card that shows one of our other games and opens its page when tapped: the template part "Parts/NativeAdView".
class NativeAdView : public Component {
public:
    // Null leaves the card blank. It may be set before the card wakes. A stored picture goes before the ad's own.
    void SetAd(const BlockAds::BlockAd* newAd, ImageAssetPtr storedPicture = {});

    void Wake() override;

private:
    void Draw();
    void FetchPicture();
    void LoadStoredPicture();

    Image* m_picture = nullptr;
    Label* m_caption = nullptr;

    BlockAds::BlockAd ad;
    ImageAssetPtr stored;
    std::unique_ptr<Object> binding; // owns the picture's load, which ends when a recycled card gets another ad
};

} // namespace vistrel
