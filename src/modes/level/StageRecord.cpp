#include "modes/level/StageRecord.h"

#include "engine/base/Time.h"
#include "shell/player/PropsHelper.h"

namespace vistrel {

void StageRecord::Begin() {
    startProps = {{PropID::Glass, PropsHelper::GetProp_Glass()}, {PropID::Timer, PropsHelper::GetProp_Timer()}};
    usedProps.clear();
    stepsTime.clear();
    lastFoundItemTime = Time::Now();
}

void StageRecord::CountUse(int propID) {
    if (const auto used = std::ranges::find(usedProps, propID, &PropClip::PropID); used != usedProps.end())
        ++used->PropQuantity;
    else
        usedProps.push_back({propID, 1});
}

void StageRecord::CountFind(int index) {
    stepsTime.push_back({index, static_cast<int>(Time::Now() - lastFoundItemTime)});
    lastFoundItemTime = Time::Now();
}

void StageRecord::WriteTo(AdjustHelper::StageEvent_Old& event) const {
    event.keep_tool = AdjustHelper::ToCustomString(startProps);
    event.use_tool = AdjustHelper::ToCustomString(usedProps);
    event.steps_time = AdjustHelper::ToCustomString(stepsTime);
}

} // namespace vistrel
