#pragma once

#include "core/base/PlAreaID.h"

namespace vistrel {

// The level after a result. In the later decode chapters and in the festivals it may still be locked, and can then be
// opened early.
struct NextLevelLock {
    PlAreaID area = PlAreaID::Non;
    int nextLevelID = 0;

    // What the clock has made free costs nothing, and so is not locked.
    bool IsLocked() const;
    // The result was that of a festival's last level.
    bool EndsFestival() const;
    // Both are empty where there is no such level.
    std::string AssetName() const;
    std::string Title() const;
    // And saves it.
    void UnlockNextLevel() const;
    // Takes a free picture whose time has come, as its list would.
    void CollectNextLevel() const;

private:
    bool IsClosed() const;
    bool WaitsToBeCollected() const;
};

} // namespace vistrel
