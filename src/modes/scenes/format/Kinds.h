#pragma once

// The enumerations of trigger scripts. Level files store their numbers. Some count their kinds, so that none is without
// its record.

#include <cstdint>
#include <initializer_list>

namespace vistrel::scenes {

// clang-format off
enum class ActionType {
    None, WaitTime, Click, PressDown, Press, PressUp, BeginDrag, Drag, EndDrag, GoalItemFound,                // 0
    Hide, Show, Touch, Shake, Create, Slide, Overturn, MultiFinger, MultiSlide, MultiPress,                   // 10
    UVScroll, DoubleFingerZoom, Gyroscope, Reset, BackRoom, LeaveRoom, Rotate, Erasure, DoubleFingerZoomPro,  // 20
    GyroscopePro,
    GyroAttitude, NativeKeyDown, IncentiveVideo, PhoneCharging, ErasureTarget, GameCallBack, DrawLine,        // 30
};

enum class ResultType {
    Animation, ChangeSprite, ChangeState, ChangeColor, AddToDragList,                                         // 0
    ChangePosition, ChangeScale, ChangeRotate, ChangeRayCast, PlaySound,
    ChangeSibling, ShowTip, MobileVibration, ShowingItemForbid, ShowingItemFree,                              // 10
    ChangeRoom, AnimationChange, ResetDurTimmer, RemoveTpDragList, TheScrollActive,
    FocusWithScroll, IncentiveVideo, Tutorial, TutorialRecover, Blink,                                        // 20
    InvokeAction, RectMask2D, ChangeLogicID, ExchangeStateValue, GetProps,
    ChangeParent, TargetComplete, ShakeItemAnim, Immovable,                                                   // 30
    Count,
};

enum class ConditionType {
    DurationTime, StateCheck, ContactCheck, TransformCheck, DurationTimePro, MultiTouch, VisibleFrom,
    SupportsGyroscope, GoalItemTipsUnlock,
    Count,
};

enum class Direction {
    Left, Right, Up, Down, UpperRight, UpperLeft, LowerRight, LowerLeft,
    OppositeHorizontal, OppositeVertical, RelativeHorizontal, RelativeVertical, None,
};
// clang-format on

enum class AdditionActionType { ChangePosition, ChangeRotate, ChangeScale, DoubleFingerZoom, GyroAttitude, Erasure };
enum class AnimType { Move, Rotate, Scale, Color, Frames, Path, Armature, Spine, Count };

enum class Axis { X, Y, Z };
enum class ErasureDir { None, UD, LR };
enum class NativeKey { soundPlus, soundMinus };
// The measured value stands on the left.
enum class CompareType { Less, Greater, Equals, LessEquals, GreaterEquals, NoEquals };
enum class TransformType { Position, Rotation, Scale, RotationIn360 };
enum class OperationType { Minus, Add, Set, Random };
enum class AnimationOperationType { Play, Stop, Pause, Resume, Kill };
enum class DragDirection { All, Horizontal, Vertical };
enum class ActionParamType { Void, Bool, Int, Float, String };
enum class RoomAniType { idle = -1, move, scale, alpha };

// Some kinds of one enumeration. A number that is no kind is in no set.
template <class Kind> class KindSet {
public:
    constexpr KindSet() = default;
    constexpr KindSet(std::initializer_list<Kind> kinds) {
        for (const Kind kind : kinds)
            Add(kind);
    }

    constexpr void Add(Kind kind) { bits |= Bit(kind); }
    constexpr bool Has(Kind kind) const { return bits & Bit(kind); }
    constexpr bool HasAnyOf(KindSet other) const { return bits & other.bits; }
    constexpr KindSet With(KindSet other) const { return KindSet(bits | other.bits); }

private:
    constexpr explicit KindSet(uint64_t bits) : bits(bits) {}
    static constexpr uint64_t Bit(Kind kind) { return unsigned(kind) < 63 ? uint64_t{1} << unsigned(kind) : 0; }

    uint64_t bits = 0;
};

} // namespace vistrel::scenes
