#pragma once

#include "shell/ads/AdDefine.h"

namespace vistrel {

// What a watched video gives whether or not a window is still there to receive it.
class VideoPayouts {
public:
    // The boosters of the codes that have one built in.
    static void Pay(int videoName);
    // Towards the next scanner.
    static int ScannerVideosWatched();
    // Grants, shows and reports `count` of one of the three boosters.
    static void GiveBooster(int propId, int count, int videoName);
    // For a video that was watched for a level: opens the level in the save, unless a list has done so.
    static void UnlockLevelIfStillLocked(const IncentiveVideoMessage& video);
};

} // namespace vistrel
