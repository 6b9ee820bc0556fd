#include "modes/scenes/engine/AdditionActions.h"

#include "modes/scenes/engine/ClipScene.h"

namespace vistrel::scenes {
namespace {

// Clamps the components for which `moved` is not 0. The lower bound wins over a smaller upper one.
Vec3 Bounded(Vec3 value, Vec3 moved, const AdditionAction& action) {
    for (const auto axis : {&Vec3::x, &Vec3::y, &Vec3::z})
        if (moved.*axis != 0)
            value.*axis = value.*axis < action.minValue.*axis ? action.minValue.*axis
                                                              : std::min(value.*axis, action.maxValue.*axis);
    return value;
}

void SetTransformValue(ZuTrigger& clip, TransformType type, Vec3 value) {
    if (type == TransformType::Position)
        clip.ChangePosition(value);
    else if (type == TransformType::Rotation)
        clip.ChangeRotate(value);
    else if (type == TransformType::Scale)
        clip.ChangeScale(value);
}

void Push(AdditionAction& action, ZuTrigger& clip, TransformType type, float value) {
    if (value <= 0 && !action.canBack)
        return;
    const Vec3 delta = action.axis * (action.speed * value);
    const Vec3 current = clip.GetTransformValue(type);
    if (action.goValue) {
        // Scripts rely on it.
        const bool ignoresZ = type == TransformType::Rotation && !clip.Scene().dialect.boundsTurnsAboutZ;
        const Vec3 moved = ignoresZ ? Vec3{delta.x, delta.y, delta.x} : delta;
        return SetTransformValue(clip, type, Bounded(current + delta, moved, action));
    }
    const Vec3 old = std::exchange(action.curValue, Bounded(action.curValue + delta, action.axis, action));
    SetTransformValue(clip, type, current + (action.curValue + old * -1));
}

void Zoom(const AdditionAction& action, ZuTrigger& clip, float value) {
    if (!action.canBack && value * action.speed < 0)
        return;
    Vec3 scale = clip.Scale() + action.axis * (std::abs(action.speed) * value);
    if (scale.x < action.minScale)
        scale = {action.minScale, action.minScale, 1};
    if (scale.x > action.maxScale)
        scale = {action.maxScale, action.maxScale, 1};
    clip.ChangeScale(scale);
}

void Check(AdditionAction& action, ZuTrigger& clip, float value) {
    switch (action.addActionType) {
    case AdditionActionType::ChangePosition:
        return Push(action, clip, TransformType::Position, value);
    case AdditionActionType::ChangeRotate:
        return Push(action, clip, TransformType::Rotation, value);
    case AdditionActionType::ChangeScale:
        return Push(action, clip, TransformType::Scale, value);
    case AdditionActionType::DoubleFingerZoom:
        return Zoom(action, clip, value);
    case AdditionActionType::GyroAttitude:
        return SetTransformValue(clip, action.transType,
                                 Lerp(action.minValue, action.maxValue, Clamp01(action.speed * value)));
    case AdditionActionType::Erasure:
        return clip.ShowItem();
    }
}

int TargetOf(const AdditionAction& action, float value) {
    if (action.addActionType != AdditionActionType::Erasure)
        return action.tsfItemID;
    return value < 0 ? action.luEraTriID : action.rdEraTriID;
}

} // namespace

void StartAdditionActions(ZuEvent& event) {
    for (AdditionAction& action : event.additionActions)
        if (action.goValue)
            action.curValue = {};
}

void FeedAdditionActions(ClipScene& scene, ZuEvent& event, float value) {
    for (AdditionAction& action : event.additionActions)
        if (ZuTrigger* clip = scene.GetTriggerScriptByID(TargetOf(action, value)))
            Check(action, *clip, value);
}

} // namespace vistrel::scenes
