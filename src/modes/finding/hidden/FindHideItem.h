#pragma once

#include "modes/level/lists/TimedLevelCard.h"

#include <string>

namespace vistrel {

// The card of a find-hidden level, in the chapter window.
class FindHideItem : public TimedLevelCard {
public:
    FindHideItem();

private:
    void RefreshDisplay() override;
    void Acquire(const std::string& assetName) override;
    void AcquireEarly() override;
};

} // namespace vistrel
