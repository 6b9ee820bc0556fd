#pragma once

#include "core/ZuSingleton.h"
#include "core/content/Assets.h"

#include <array>
#include <deque>

namespace vistrel {

// Loads previews in the background: one start a frame, and at most eight at once.
class DownloadManager : public ZuSingleton<DownloadManager> {
public:
    void Push(ImageAssetPtr asset) { queue.push_back(std::move(asset)); }
    // Holds back what is queued; what runs goes on.
    void Pause() { pause = true; }
    void Resume() { pause = false; }
    // Stops what runs and drops what is queued.
    void ClearStack();

    void Update() override;

private:
    std::deque<ImageAssetPtr> queue;
    std::array<ImageAssetPtr, 8> slots;
    bool pause = false;
};

} // namespace vistrel
