#include "core/content/DownloadManager.h"

namespace vistrel {

void DownloadManager::ClearStack() {
    for (const ImageAssetPtr& asset : std::exchange(slots, {}))
        if (asset)
            asset->StopDownload();
    queue.clear();
}

void DownloadManager::Update() {
    if (pause || queue.empty())
        return;
    // A picture that was loaded and then unloaded is not complete either, but must not keep its slot for good.
    const auto slot = std::ranges::find_if(
        slots, [](const ImageAssetPtr& asset) { return !asset || asset->State() != AssetState::Loading; });
    if (slot == slots.end())
        return;
    const Queued next = std::move(queue.front());
    queue.pop_front();
    // Served while it waited. The pool may have unloaded it since, and would not hear of another load.
    if (next.asset->CompletedLoads() != next.completedLoads)
        return;
    *slot = next.asset;
    next.asset->StartDownload();
}

} // namespace vistrel
