#pragma once

#include "core/base/PlAreaID.h"

namespace vistrel {

// The level after a result. In the later decode chapters and in the festivals it may still be locked, and can then be
// opened early.
struct NextLevelLock {
    PlAreaID area = PlAreaID::Non;
    int nextLevelID = 0;

    bool IsLocked() const;
    // The result was that of a festival's last level.
    bool EndsFestival() const;
    // Both are empty where there is no such level.
    std::string AssetName() const;
    std::string Title() const;
    // And saves it.
    void UnlockNextLevel() const;
};

} // namespace vistrel
