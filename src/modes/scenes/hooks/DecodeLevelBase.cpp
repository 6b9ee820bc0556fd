#include "modes/scenes/hooks/DecodeLevelBase.h"

#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/format/Results.h"

namespace vistrel::scenes {

void DecodeLevelBase::Update() {
    if (!mask)
        OnUpdate();
}

void DecodeLevelBase::InvokeAction(const result::InvokeAction& call) {
    const auto offer = [&](ActionParamType type, const auto& values) {
        if (call.paramType == type && !values.empty())
            OnAction(call.actionTriggerId, values);
    };
    offer(ActionParamType::Int, call.actParamsInt);
    offer(ActionParamType::Float, call.actParamsFloat);
    offer(ActionParamType::String, call.actParamsString);
}

ZuTrigger* DecodeLevelBase::Clip(int id) const {
    return stage.scene ? stage.scene->GetTriggerScriptByID(id) : nullptr;
}

} // namespace vistrel::scenes
