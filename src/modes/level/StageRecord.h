#pragma once

#include "core/reports/AdjustHelper.h"

namespace vistrel {

// What one play of a level tells analytics: the boosters that were held and used, and how long each find took.
class StageRecord {
public:
    void Begin();
    void CountUse(int propID);
    void CountFind(int index);
    void WriteTo(AdjustHelper::StageEvent_Old& event) const;

private:
    std::vector<PropClip> startProps;
    std::vector<PropClip> usedProps; // in the order of their first use
    std::vector<Step> stepsTime;
    double lastFoundItemTime = 0;
};

} // namespace vistrel
