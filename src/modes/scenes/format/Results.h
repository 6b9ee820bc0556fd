#pragma once

// The effects of a script: a small record for each kind, with its keys in the order in which they are written.
// `f(key, field)` is a required key. What each kind does is in engine/Results.cpp. Clips are named by their ids.

#include "engine/base/Math.h"
#include "engine/motion/Ease.h"
#include "modes/scenes/format/Kinds.h"

#include <string>
#include <variant>
#include <vector>

namespace vistrel::scenes {

// A kind that the dialect does not have, or nobody. Each `Any` ends with it.
struct UnknownKind {
    int number = -1;

    void Keys(auto&) {}
};

// One step of a page's entrance or exit. A move has four values (from x, y, to x, y), a scale and a fade have two.
struct RoomAniInfo {
    RoomAniType aniType = RoomAniType::move;
    std::vector<float> values;
    float duration = 0;
    Ease aniEase = Ease::Unset;

    void Keys(auto& f) {
        f("aniType", aniType);
        f.Optional("values", values);
        f("duration", duration);
        f("aniEase", aniEase);
    }
};

struct RoomInfo {
    int id = 0;
    std::vector<RoomAniInfo> aniInfos;

    void Keys(auto& f) {
        f("id", id);
        f.Optional("aniInfos", aniInfos);
    }
};

struct RoomMessage {
    int actId = 0; // the page that takes taps afterwards
    std::vector<RoomInfo> roomInfos;

    void Keys(auto& f) {
        f("actId", actId);
        f("roomInfos", roomInfos);
    }
};

struct ScrollFocus {
    Ease ease = Ease::Flash;
    float moveSp = 1; // seconds
    int focusTriId = 0;

    void Keys(auto& f) {
        f("ease", ease);
        f("moveSp", moveSp);
        f("focusTriId", focusTriId);
    }
};

namespace result {

struct Animation {
    int animItemID = 0;
    AnimationOperationType animOpeType = AnimationOperationType::Play;
    int animID = 0;
    int callItemID = 0; // shown when the animation ends

    void Keys(auto& f) {
        f("animItem", animItemID);
        f("animOpeType", animOpeType);
        f("animID", animID);
        f.Optional("callItemID", callItemID);
    }
};

struct ChangeSprite {
    std::vector<int> showItemsID;
    std::vector<int> hideItemsID;

    void Keys(auto& f) {
        f.Optional("showItems", showItemsID);
        f.Optional("hideItems", hideItemsID);
    }
};

struct ChangeState {
    int stateTargetGoID = 0;
    OperationType operationType = OperationType::Set;
    int stateValue = 0;
    int maxRandomValue = 0;

    void Keys(auto& f) {
        f("stateItem", stateTargetGoID);
        f("opeType", operationType);
        f("stateValue", stateValue);
        f.Optional("maxRandomValue", maxRandomValue);
    }
};

struct ChangeColor {
    int colorTargetGoID = 0;
    Color targetColor = Color::Clear();

    void Keys(auto& f) {
        f("colorTargetGo", colorTargetGoID);
        f("targetColor", targetColor);
    }
};

struct AddToDragList {
    int dragItemID = 0;
    bool moveCanvas = false;
    int dragWithItemID = 0;
    DragDirection dragDir = DragDirection::All;
    bool limitDrag = false;
    Rect bounds; // of the anchored position

    void Keys(auto& f) {
        f("dragItem", dragItemID);
        f.Optional("moveCanvas", moveCanvas);
        if (!f.dialect.hasDragLimits)
            return;
        f.Optional("dragWithItem", dragWithItemID);
        f.Optional("dragDir", dragDir);
        f.Optional("limitDrag", limitDrag);
        f.Optional("maxDragX", bounds.max.x);
        f.Optional("maxDragY", bounds.max.y);
        f.Optional("minDragX", bounds.min.x);
        f.Optional("minDragY", bounds.min.y);
    }
};

struct TransformChange {
    int tsfItemID = 0;
    bool increment = false;
    bool isWorldPosition = false;
    Vec3 endValue{1, 1, 1};

    void Keys(auto& f) {
        f("tsfItemID", tsfItemID);
        f.Optional("increment", increment);
        f.Optional("isWorldPosition", isWorldPosition);
        f.Optional("endValue", endValue);
    }
};
struct ChangePosition : TransformChange {};
struct ChangeScale : TransformChange {};
struct ChangeRotate : TransformChange {};

struct ChangeRayCast {
    int raycastItemID = 0;
    bool enable = false;

    void Keys(auto& f) {
        f("raycastItem", raycastItemID);
        f("enable", enable);
    }
};

struct PlaySound {
    std::string soundName;
    AnimationOperationType soundOpeType = AnimationOperationType::Play;
    bool soundLoop = false;

    void Keys(auto& f) {
        f("soundName", soundName);
        f("soundOpeType", soundOpeType);
        f("soundLoop", soundLoop);
    }
};

struct ChangeSibling {
    int sibingItemID = 0;
    int sibingindex = -1;

    void Keys(auto& f) {
        f("sibingItemID", sibingItemID);
        f("sibingindex", sibingindex);
    }
};

struct ShowTip {
    int tipItemID = 0;
    std::string tipName;
    int tipDir = 2;

    void Keys(auto& f) {
        f("tipItemID", tipItemID);
        f("tipName", tipName);
        f("tipDir", tipDir);
    }
};

struct MobileVibration {
    int vibCount = 1;

    void Keys(auto& f) { f("vibCount", vibCount); }
};

struct ShowingItemForbid {
    int showingItemID = 0;

    void Keys(auto& f) { f("showingItemID", showingItemID); }
};

struct ShowingItemFree {
    void Keys(auto&) {}
};

struct ChangeRoom {
    RoomMessage roomMessage;

    void Keys(auto& f) { f.Optional("roomMessage", roomMessage); }
};

struct AnimationChange : Animation {
    std::string animName;
    int loop = 1;

    void Keys(auto& f) {
        Animation::Keys(f);
        f("animName", animName);
        f("loop", loop);
    }
};

struct ResetDurTimmer {
    int durTarID = 0;

    void Keys(auto& f) { f("durTarID", durTarID); }
};

struct RemoveTpDragList {
    int noDragItemID = 0;

    void Keys(auto& f) { f("noDragItemID", noDragItemID); }
};

struct TheScrollActive {
    bool activeScroll = false;

    void Keys(auto& f) { f("activeScroll", activeScroll); }
};

struct FocusWithScroll {
    ScrollFocus scrollFocus;

    void Keys(auto& f) { f.Optional("scrollFocus", scrollFocus); }
};

struct IncentiveVideo {
    int incentiveId = 0;

    void Keys(auto& f) { f("incentiveId", incentiveId); }
};

struct Tutorial {
    std::vector<int> tutorialsId;

    void Keys(auto& f) { f.Optional("tutorialsId", tutorialsId); }
};

struct TutorialRecover {
    void Keys(auto&) {}
};

struct Blink {
    Vec3 blinkDurtime{1, 0, 1}; // seconds of closing, of darkness and of opening

    void Keys(auto& f) {
        std::vector<float> times{blinkDurtime.x, blinkDurtime.y, blinkDurtime.z};
        f.Optional("blinkDurTime", times);
        if (f.reads && times.size() >= 3)
            blinkDurtime = {times[0], times[1], times[2]};
    }
};

struct InvokeAction {
    int actionTriggerId = 0;
    ActionParamType paramType = ActionParamType::Void;
    std::vector<bool> actParamsBool;
    std::vector<int> actParamsInt;
    std::vector<float> actParamsFloat;
    std::vector<std::string> actParamsString;

    void Keys(auto& f) {
        f("actionTriggerId", actionTriggerId);
        f("paramType", paramType);
        const auto values = [&](ActionParamType type, const char* key, auto& list) {
            if (paramType == type && (f.reads || !list.empty()))
                f.Optional(key, list);
        };
        values(ActionParamType::Bool, "actParamsBool", actParamsBool);
        values(ActionParamType::Int, "actParamsInt", actParamsInt);
        values(ActionParamType::Float, "actParamsFloat", actParamsFloat);
        values(ActionParamType::String, "actParamsString", actParamsString);
    }
};

struct RectMask2D {
    int maskId = 0;
    bool isEnabled = true;

    void Keys(auto& f) {
        f("maskId", maskId);
        f("isEnabled", isEnabled);
    }
};

struct ChangeLogicID {
    int logicItemID = 0;
    int logicid = 0;

    void Keys(auto& f) {
        f("logicItemID", logicItemID);
        f("logicid", logicid);
    }
};

struct ExchangeStateValue {
    int firstItemID = 0;
    int secondItemID = 0;

    void Keys(auto& f) {
        f("firstItemID", firstItemID);
        f("secondItemID", secondItemID);
    }
};

struct GetProps {
    std::string getPropsKey;
    int propType = 0;
    int propQuantity = 0;

    void Keys(auto& f) {
        f("getPropsKey", getPropsKey);
        f("propType", propType);
        f("propQuantity", propQuantity);
    }
};

struct ChangeParent {
    int targetObjectID = 0;
    int targetParentID = 0;

    void Keys(auto& f) {
        f("targetObjectID", targetObjectID);
        f("targetParentID", targetParentID);
    }
};

struct TargetComplete {
    int completeTargetID = 0;

    void Keys(auto& f) { f("completeTargetID", completeTargetID); }
};

struct ShakeItemAnim {
    int shakeAnimItemID = 0;

    void Keys(auto& f) { f("shakeAnimItemID", shakeAnimItemID); }
};

struct Immovable {
    int immovableItemId = 0;

    void Keys(auto& f) { f("immovableItemId", immovableItemId); }
};

// In the order of ResultType.
using Any = std::variant<Animation, ChangeSprite, ChangeState, ChangeColor, AddToDragList, ChangePosition, ChangeScale,
                         ChangeRotate, ChangeRayCast, PlaySound, ChangeSibling, ShowTip, MobileVibration,
                         ShowingItemForbid, ShowingItemFree, ChangeRoom, AnimationChange, ResetDurTimmer,
                         RemoveTpDragList, TheScrollActive, FocusWithScroll, IncentiveVideo, Tutorial, TutorialRecover,
                         Blink, InvokeAction, RectMask2D, ChangeLogicID, ExchangeStateValue, GetProps, ChangeParent,
                         TargetComplete, ShakeItemAnim, Immovable, UnknownKind>;
static_assert(std::variant_size_v<Any> == static_cast<size_t>(ResultType::Count) + 1);

} // namespace result

struct TriggerResult {
    result::Any effect;

    ResultType Type() const { return static_cast<ResultType>(effect.index()); }
    void Keys(auto& f) { f.Kind("resultType", effect, f.dialect.unknownResults); }
};
using Results = std::vector<TriggerResult>;

} // namespace vistrel::scenes
