#pragma once

// The enumerations of the maps' files, which store their numbers. The builder includes them too.

namespace vistrel::maps {

enum class TargetType { TargetType_Normal, TargetType_Target, TargetType_BG, TargetType_TargetCommon };
enum class TargetObtainType { TargetGetType_Touch, TargetGetType_Trigger, TargetGetType_MiniMap };
enum class TargetTouchType { TargetTouchType_Direct, TargetTouchType_Special, TargetTouchType_NotGoal };

enum class SpineType { Normal, Walk, Trigger, Special };
enum class SpineLevel { Keep, None }; // whether it stays for the map's later levels

// The steps of a mini-map's chains.
enum class TriggerOperateType {
    Touch,
    Drag,
    Press,
    Delay,
    AnimatorAnimation, // an animation of the object's skeleton
    Callback,
    ChangeSprite,
    DragGroup,
    Display,
    ParentChange,
    LayerChange,
    Rotate,
    Position,
    Show,
    Scale,
    Fade,
};
enum class TargetStartState { Show, Hide };
enum class TargetGet { Direct, Touch, None };

} // namespace vistrel::maps
