#pragma once

#include "core/base/ZuSingleton.h"
#include "core/content/Assets.h"

#include <array>
#include <deque>

namespace vistrel {

// Loads previews in the background: one start a frame, and at most eight at once.
class DownloadManager : public ZuSingleton<DownloadManager> {
public:
    void Push(const ImageAssetPtr& asset) { queue.push_back({asset, asset->CompletedLoads()}); }
    // Holds back what is queued; what runs goes on.
    void Pause() { pause = true; }
    void Resume() { pause = false; }
    // Stops what runs and drops what is queued.
    void ClearStack();

    void Update() override;

private:
    struct Queued {
        ImageAssetPtr asset;
        int completedLoads; // when it was pushed
    };

    std::deque<Queued> queue;
    std::array<ImageAssetPtr, 8> slots;
    bool pause = false;
};

} // namespace vistrel
