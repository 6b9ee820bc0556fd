#pragma once

#include "modes/level/lists/LevelCard.h"

#include <string>

namespace vistrel {

// The card of a find-objects level.
class FindObjItem : public PackageLevelCard {
private:
    std::string PackageName() const override;
    std::string PackageLabel() const override;
};

} // namespace vistrel
