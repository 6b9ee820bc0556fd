#pragma once

#include "engine/scene/Node.h"
#include "shell/ads/BlockAds.h"

#include <memory>
#include <string>

namespace vistrel {

class Image;
class ImageAsset;

// The card of a house ad among the levels of a list. Its node also has a NativeAdView, which draws it.
class ADItem : public Component {
public:
    int id = 0;                    // its place in the list, counting the levels too
    std::string typeStr = "story"; // the tag by which the host names its list

    // Each shows the card. The first takes an ad of the game's own list, or none; the second one of the host's.
    void Bind(int slot, const BlockAds::BlockAd* ad, std::shared_ptr<ImageAsset> storedPicture = {});
    void SetInfo(int slot, const std::string& name, const std::string& url);
    void Hide() { SetNodeActive(false); }
    bool IsShown() const { return GetNode().IsActiveSelf(); }
    // `type` is a CardLook; any other number leaves the ground as it is.
    void SetBg(bool showvice, int type);
    void SetADlistType(std::string type) { typeStr = std::move(type); }
};

// A card that shows its picture in a box of a fixed size; a nearly square picture keeps its proportions.
class DecodeADItem : public ADItem {
public:
    static constexpr Vec2 fixedSize{672, 468};

    static Vec2 BoxFor(Vec2 textureSize);

    void Wake() override;
    void LateUpdate() override;

private:
    Image* showingImg = nullptr;
};

} // namespace vistrel
