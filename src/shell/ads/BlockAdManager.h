#pragma once

#include "core/base/ZuSingleton.h"
#include "shell/ads/BlockAds.h"

namespace vistrel {

// Fetches the list of house ads: from the setting "houseAds.url", and without one, or when that fails, from the table
// "Configs/BlockAds".
class BlockAdManager : public ZuSingleton<BlockAdManager> {
public:
    // Does nothing while a load runs.
    void StartLoadAds();
    // The store that this copy of the game came from.
    void SetChannel(std::string name);
    const std::string& Channel() const { return channel; }

    // What a list of levels asks before it places cards.
    bool CanPlaceCards() const { return adsReady && CanShowAD && Ads.Offset <= ForbidOffset; }

    BlockAds Ads;
    bool adsReady = false; // there is at least one ad for this player
    bool CanShowAD = true;
    int ForbidOffset = 100;

private:
    void Accept(Json newList);
    // By the filters.
    void PickAds();

    Json list;
    std::string channel;
    bool loading = false;
};

} // namespace vistrel
