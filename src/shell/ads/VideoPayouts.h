#pragma once

#include "engine/base/Single.h"
#include "shell/ads/IncentiveVideo.h"

#include <functional>
#include <map>

namespace vistrel {

// What videos pay for which the contexts of their request and the saves tell enough, so that a restart does not matter.
class VideoPayouts : public Single<VideoPayouts> {
public:
    using Payout = std::function<void(const IncentiveVideoMessage&)>;

    VideoPayouts();

    // For a video whose request has no `pay` of its own, or had one before a restart. What is worth something only in a
    // round that is over has no row. A code that has a row already is an error. The `unlockVideo` of a mode needs none.
    void Add(int videoName, Payout payout);
    void Pay(const IncentiveVideoMessage& video) const;

    // Towards the next scanner.
    static int ScannerVideosWatched();
    // Grants, shows and reports `count` of one of the three boosters, such as PropID::Glass.
    static void GiveBooster(int propId, int count, int videoName);

private:
    std::map<int, Payout> payouts;
};

} // namespace vistrel
