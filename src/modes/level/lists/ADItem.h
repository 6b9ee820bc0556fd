#pragma once

#include "engine/scene/Node.h"
#include "shell/ads/BlockAds.h"

namespace vistrel {

// The card of a house ad among the levels of a list. Its node also has a NativeAdView, which draws it.
class ADItem : public Component {
public:
    // Each shows the card. The first takes an ad of the game's own list, or none; the second one of the host's.
    void Bind(int slot, const BlockAds::BlockAd* ad);
    void SetInfo(int slot, const std::string& name, const std::string& url);

    void Hide() { SetNodeActive(false); }
    bool IsShown() const { return GetNode().IsActiveSelf(); }

    int id = 0; // its place in the list, counting the levels too
};

} // namespace vistrel
