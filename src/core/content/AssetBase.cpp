/*
 * Takes an asset from one source to the next until its content is there or the web has failed too.
 * Each step goes through LoadAsset, which ends the load as soon as the content is valid; the
 * reading routines just read and move on, and their success is noticed at the start of the
 * following step. A download is not read directly: it lands in the saved copy, which the saved
 * step then reads. Complete ends a load and runs the waiting actions, while StopDownload ends it
 * without them.
 */
#include "core/content/AssetBase.h"

#include "core/base/Debuger.h"
#include "core/base/MonoInstance.h"
#include "core/content/Download.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Time.h"
#include "engine/data/Files.h"

namespace vistrel {
namespace {

constexpr int downloadFailed = 0;
constexpr int downloadSucceeded = 1;

} // namespace

AssetBase::AssetBase(std::string name, AssetLocations locations)
    : name(std::move(name)), locations(std::move(locations)) {}

void AssetBase::AddCompleteAction(Owner owner, Action action) {
    // An owner that asks again after a stop is answered once.
    std::erase_if(loadCompleteCallbacks, [&](const CompleteAction& earlier) {
        return earlier.stopped && earlier.owner == owner && owner != Owner::None();
    });
    loadCompleteCallbacks.push_back({std::move(owner), std::move(action)});
}

void AssetBase::StartDownload() {
    if (state == AssetState::Loading)
        return;
    UseDownLoad = false;
    TryNext(LoadType::Streaming);
}

void AssetBase::StopDownload() {
    if (IsValid())
        return;
    // Stopping the routine may drop the reference that KeepAlive holds, which can be the last one,
    // and the lines after it still use the asset.
    const auto self = shared_from_this();
    state = AssetState::NotStarted;
    downloaded = false;
    routine.Stop();
    for (CompleteAction& waiting : loadCompleteCallbacks)
        waiting.stopped = true;
    if (reportsDownloads)
        FailReport();
}

void AssetBase::UnloadAsset() {
    if (!IsValid())
        return;
    DropContent();
    state = AssetState::NotStarted;
}

void AssetBase::TryNext(LoadType type, bool force) {
    loadType = type;
    LoadAsset(force);
}

void AssetBase::LoadAsset(bool force) {
    // A valid asset ends here without a look at the source in loadType. With force the step is
    // taken all the same, so a table that already has its text can go on to the web.
    if (IsValid() && !force)
        return Complete(AssetState::LoadSuccess);
    state = AssetState::Loading;
    switch (loadType) {
    case LoadType::Streaming:
        return LoadAssetForStreaming();
    case LoadType::Saved:
        return LoadAssetForSaved();
    case LoadType::Web:
        return LoadAssetForWeb();
    }
}

void AssetBase::LoadAssetForStreaming() {
    if (locations.streamingPath.empty())
        TryNext(LoadType::Saved);
    else
        Run(IEStreamingLoad());
}

void AssetBase::LoadAssetForSaved() {
    if (locations.savedPath.empty() || !files::Exists(locations.savedPath))
        TryNext(LoadType::Web);
    else
        Run(IESavedLoad());
}

void AssetBase::LoadAssetForWeb() {
    // Reached again in one load when the saved step has rejected the fresh download. Without this
    // flag the two steps would send each other round without end.
    if (downloaded)
        Fail("what the server sent cannot be used"); // it would only send the same again
    else if (locations.webPath.empty() || locations.savedPath.empty())
        Complete(AssetState::LoadFail);
    else
        Run(IEWebLoad());
}

void AssetBase::Run(Routine step) {
    routine.Stop();
    routine = MonoInstance::Mono().StartRoutine(KeepAlive(std::move(step)));
}

Routine AssetBase::KeepAlive(Routine step) {
    // Lies in the coroutine's frame, and so lives as long as the step does.
    const auto self = shared_from_this();
    co_await step;
}

Routine AssetBase::ReadFile(std::string, std::string&) {
    co_await NextFrame{};
}

Routine AssetBase::IEStreamingLoad() {
    std::string error;
    co_await ReadFile(locations.streamingPath, error);
    if (!IsValid())
        Debuger::Log("未在<color=yellow>StreamingPath</color>路径下找到对应<color=yellow>", KindName(),
                     "</color>:", locations.streamingPath);
    TryNext(LoadType::Saved);
}

Routine AssetBase::IESavedLoad() {
    std::string error;
    co_await ReadFile(locations.savedPath, error);
    if (!IsValid()) {
        Debuger::Log("未在<color=yellow>SavedPath</color>路径下找到对应<color=yellow>", KindName(),
                     "</color>:", locations.savedPath, " (", error, ")");
        // The rejected file would pass the Exists check again on the next load.
        files::Remove(locations.savedPath);
    }
    TryNext(LoadType::Web);
}

Routine AssetBase::IEWebLoad() {
    downloadProcess = 0;
    downloadTotalTime = 0;
    UseDownLoad = true;
    Log::Info("开始下载:", name); // not its address, which holds a setting and may hold a token

    // Another asset may share this download. Holding it here keeps it running, as it is aborted
    // with its last holder.
    const std::shared_ptr<Download> download = Download::StartOrJoin(locations.webPath, locations.savedPath);
    while (!download->IsDone()) {
        co_await NextFrame{};
        downloadProcess = download->Progress();
        downloadTotalTime += Time::Delta();
    }
    if (download->Problem().empty()) {
        OnWebDownloadSuccess();
    } else {
        if (reportsDownloads)
            PlReportHelper::ChangeFirebaseDownloadState(downloadFailed);
        Fail(download->Problem());
    }
}

void AssetBase::OnWebDownloadSuccess() {
    downloaded = true;
    if (reportsDownloads)
        PlReportHelper::ChangeFirebaseDownloadState(downloadSucceeded);
    TryNext(LoadType::Saved);
}

void AssetBase::Fail(std::string_view reason) {
    Log::Warning("The download of ", name, " failed: ", reason);
    if (reportsDownloads)
        FailReport();
    Complete(AssetState::LoadFail);
}

void AssetBase::Complete(AssetState result) {
    // State and count change before the actions run, since these may read them or start the next
    // load. Clearing downloaded lets that load go to the web again.
    state = result;
    ++completedLoads;
    downloaded = false;
    ExecuteCallback();
}

void AssetBase::ExecuteCallback() {
    const auto self = shared_from_this(); // an action may empty the registry
    std::erase_if(loadCompleteCallbacks, [](const CompleteAction& entry) { return !entry.owner.IsAlive(); });
    // When an action tries again, the rest wait for that try.
    while (!loadCompleteCallbacks.empty() && state != AssetState::Loading) {
        // Taken out of the list before it runs, because the action may add others. One that is
        // added after the load has ended runs in this same loop.
        const CompleteAction next = std::move(loadCompleteCallbacks.front());
        loadCompleteCallbacks.erase(loadCompleteCallbacks.begin());
        if (next.action && next.owner.IsAlive())
            Guard(name, next.action);
    }
}

} // namespace vistrel
