#pragma once

#include "modes/level/lists/LevelCard.h"

#include <string>

namespace vistrel {

// The card of a find-objects level.
class FindObjItem : public PackageLevelCard {
private:
    int UnlockVideo() const override;
    std::string PackageName() const override;
    std::string PackageLabel() const override;
    void RefreshDisplay() override;
};

} // namespace vistrel
