#pragma once

#include "engine/motion/Routine.h"

#include <string>

namespace vistrel {

enum class AssetState { Unknow, NotStarted, Loading, LoadFail, LoadSuccess };

// Where an asset may be found; what is empty is not tried.
struct AssetLocations {
    std::string streamingPath;
    std::string savedPath;
    std::string webPath;
};

// One named file of content, taken from the shipped files, else from the saved copy, else from the web by way of the
// saved copy. Always held by a shared_ptr: a load that runs keeps its asset alive.
class AssetBase : public std::enable_shared_from_this<AssetBase> {
public:
    AssetBase(std::string name, AssetLocations locations);
    AssetBase(const AssetBase&) = delete;
    virtual ~AssetBase() = default;

    const std::string& Name() const { return name; }
    AssetState State() const { return state; }
    bool LoadCompelte() const { return state == AssetState::LoadFail || state == AssetState::LoadSuccess; }
    // The content is there.
    virtual bool IsValid() const = 0;
    // How many loads have ended so far.
    int CompletedLoads() const { return completedLoads; }
    // From 0 to 1.
    float DownloadProcess() const { return downloadProcess; }

    // Runs once, when a load next ends, well or badly.
    void AddCompleteAction(Owner owner, Action action);
    // Ignored while loading. A valid asset completes inside the call.
    virtual void StartDownload();
    // The actions stay for the next load.
    void StopDownload();
    // Lets go of the content; who still shows or reads it keeps it alive.
    void UnloadAsset();
    // One step on from the source that is next. Callers use StartDownload.
    void LoadAsset(bool force = false);

    // Whether this load went to the network.
    bool UseDownLoad = false;
    // How they end, and that one was given up.
    bool reportsDownloads = true;

    // Spares: nothing in the game calls these.
    float DownloadTotalTime() const { return downloadTotalTime; }

protected:
    enum class LoadType { Streaming, Saved, Web };

    struct CompleteAction {
        Owner owner;
        Action action;
        bool stopped = false; // the load that it waited for
    };

    virtual void LoadAssetForStreaming();
    virtual void LoadAssetForSaved();
    virtual void LoadAssetForWeb();
    virtual Routine IEWebLoad();
    virtual void FailReport() {}
    // Makes the asset valid, or says in `error` why the file will not do.
    virtual Routine ReadFile(std::string path, std::string& error);
    virtual void DropContent() {}
    // For the log.
    virtual const char* KindName() const { return ""; }

    void Run(Routine step);
    void TryNext(LoadType type, bool force = false);
    void OnWebDownloadSuccess();
    void Complete(AssetState result);

    const std::string name;
    const AssetLocations locations;
    AssetState state = AssetState::NotStarted;
    LoadType loadType = LoadType::Streaming;
    float downloadProcess = 0;
    float downloadTotalTime = 0;
    std::vector<CompleteAction> loadCompleteCallbacks;

private:
    Routine IEStreamingLoad();
    Routine IESavedLoad();
    void Fail(std::string_view reason);
    void ExecuteCallback();
    Routine KeepAlive(Routine step);

    RoutineHandle routine;
    int completedLoads = 0;
    bool downloaded = false; // in this load
};

} // namespace vistrel
