#include "shell/player/TransitionHelper.h"

#include "core/base/KeyValueUtils.h"
#include "core/config/PlayerStore.h"
#include "shell/player/AcquirePicHelper.h"
#include "shell/player/PropsHelper.h"

namespace vistrel {
namespace {

void MoveBoosters(const Props& props) {
    constexpr const char* doneKey = "TransferLegacyDataFlag_Prop";
    if (KeyValueUtils::HasKey(doneKey))
        return;
    KeyValueUtils::SetFlag(doneKey);
    PropsHelper::ChangeProp(PropID::Glass, std::max(0, props.glassCount));
    PropsHelper::ChangeProp(PropID::Timer, std::max(0, props.timerCount));
}

void MovePictures(const Props& props) {
    const auto moveDecode = [](const std::vector<std::string>& names, AcquireState state) {
        for (const std::string& name : names)
            if (AcquirePicHelper::GetDecodeAcquireState(name) == AcquireState::NotStart)
                AcquirePicHelper::SetDecodeAcquireState(name, state);
    };
    moveDecode(props.acquired_decode, AcquireState::Acquired);
    moveDecode(props.preAcquire_decode, AcquireState::TimeComplete);

    for (const std::string& name : props.preAcquire_findhide)
        if (AcquirePicHelper::GetFindHideAcquireState(name) == AcquireState::NotStart)
            AcquirePicHelper::SetFindHideAcquireState(name, AcquireState::TimeComplete);
}

} // namespace

void TransitionHelper::Transition() {
    MoveBoosters(PlayerStore::I().props);
    MovePictures(PlayerStore::I().props);
}

} // namespace vistrel
