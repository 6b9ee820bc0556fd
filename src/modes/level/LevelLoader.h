#pragma once

#include "core/base/PlAreaID.h"
#include "engine/motion/Routine.h"

namespace vistrel {

class ABAsset;
class Bundle;

// Keeps the loading screen up while a level's bundle arrives and its picture is built.
class LevelLoader : public Object {
public:
    struct Request {
        std::shared_ptr<ABAsset> bundle; // none: the level is part of its window, and only the screen is shown
        std::string assetName;
        PlAreaID area = PlAreaID::Non;
        int tipIndex = 1; // of the loading screen
        Action onLoaded;
        Action leave; // after a failure, or when the player gives up
        bool mayGiveUp = true;
    };

    void Start(Request newRequest);
    // The bundle has been read, well or badly. `build` says whether the level can be played.
    void Deliver(std::function<bool()> build) { delivered = std::move(build); }
    // For `build`: the files of the level, with its sounds and skeletons.
    std::shared_ptr<const Bundle> LoadedBundle() const;
    // For a level that misbehaves in play: the next time it is fetched anew.
    void DeleteSavedCopy() const;
    // Ends a load that runs, and unloads the bundle.
    void Release();

private:
    Routine ShowLoadWindow();
    Routine FillAndFinish();
    void LoadCloseBtnCallback();
    void Fail();
    void Finish();

    Request request;
    std::function<bool()> delivered;
    RoutineHandle routine;
    bool isLoading = false;
};

} // namespace vistrel
