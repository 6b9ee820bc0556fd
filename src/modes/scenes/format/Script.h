#pragma once

// A clip's script: clauses, of which one is current, each with the events that it waits for.

#include "modes/scenes/format/Conditions.h"
#include "modes/scenes/format/Erasure.h"

namespace vistrel::scenes {

// Follows a running gesture, which feeds it amounts. See engine/AdditionActions.cpp.
struct AdditionAction {
    AdditionActionType addActionType = AdditionActionType::ChangePosition;
    bool goValue = false; // the bounds are on the clip's own value, not on how far this action has moved it
    float speed = 1;
    bool canBack = false;
    int tsfItemID = 0;
    Vec3 minValue;
    Vec3 maxValue;
    Vec3 axis{1, 0, 0};
    float minScale = 1;
    float maxScale = 2;
    TransformType transType = TransformType::Position;
    int luEraTriID = 0; // shown by a stroke to the left or up
    int rdEraTriID = 0;

    Vec3 curValue; // in play: how far it has moved its clip

    void Keys(auto& f) {
        f("addActionType", addActionType);
        switch (addActionType) {
        case AdditionActionType::ChangePosition:
        case AdditionActionType::ChangeRotate:
        case AdditionActionType::ChangeScale:
            f("goValue", goValue);
            f("speed", speed);
            f("canBack", canBack);
            f("tsfItemID", tsfItemID);
            f.Optional("minValue", minValue);
            f.Optional("maxValue", maxValue);
            return f.Optional("axis", axis);
        case AdditionActionType::DoubleFingerZoom:
            f("minScale", minScale);
            f("maxScale", maxScale);
            f("speed", speed);
            f("canBack", canBack);
            f("tsfItemID", tsfItemID);
            return f.Optional("axis", axis);
        case AdditionActionType::GyroAttitude:
            f("transType", transType);
            f("speed", speed);
            f("tsfItemID", tsfItemID);
            f.Optional("minValue", minValue);
            return f.Optional("maxValue", maxValue);
        case AdditionActionType::Erasure:
            f("luEraTriID", luEraTriID);
            return f("rdEraTriID", rdEraTriID);
        }
    }
};

struct ErasurePos : Rect {
    void Keys(auto& f) {
        f("minX", min.x);
        f("minY", min.y);
        f("maxX", max.x);
        f("maxY", max.y);
    }
};

struct GyroValue {
    Axis axis = Axis::X;
    float valueMax = 1;
    float valueMin = -1;

    void Keys(auto& f) {
        f("axis", axis);
        f("valueMax", valueMax);
        f("valueMin", valueMin);
    }
};

// Distances of fingers are in screen pixels.
struct ZuEvent {
    ActionType actionType = ActionType::None;
    std::vector<ConditionTrigger> conditions;
    std::vector<AdditionAction> additionActions;
    Results results;

    // Each of these belongs to one kind.
    float waitTime = 3;
    int clickCount = 1;
    float clickInterval = 0.2f;
    std::string clickSound;
    float slideDis = 100;
    Direction slideDir = Direction::Left;
    int fingers = 2;
    float sDis = 100;
    Direction sDir = Direction::Left;
    int slideFingers = 2;
    int multiPressFingers = 2;
    float USpeed = 1;
    float VSpeed = 1;
    Axis gyroscopeAxis = Axis::Z;
    bool reversal = false;
    int addDragMoveID = 0;
    Erasure erasure;
    GyroValue gyroPro;
    Axis checkAxis = Axis::X;
    float gyroFactor = 0.02f;
    NativeKey nativeKey = NativeKey::soundPlus;
    ErasurePos erasurePos;
    Erasure erasureAction;
    bool erasureWithOutPointer = false;
    std::vector<int> linePointsId;
    Color linePointColor = Color::Clear();

    bool isFiring = false; // in play: its results are running

    void Keys(auto& f) {
        f("triggerType", actionType);
        if (!f.dialect.unknownEvents.Has(actionType))
            OwnKeys(f);
        f.Optional("conditions", conditions);
        f.Optional("additionActions", additionActions);
        f.Optional("results", results);
    }

    void OwnKeys(auto& f) {
        switch (actionType) {
        case ActionType::WaitTime:
            return f("waitTime", waitTime);
        case ActionType::Click:
            f("clickCount", clickCount);
            f("clickInterval", clickInterval);
            return f("clickSound", clickSound);
        case ActionType::Slide:
            f("slideDis", slideDis);
            return f("slideDir", slideDir);
        case ActionType::MultiFinger:
            return f("fingers", fingers);
        case ActionType::MultiSlide:
            f("sDis", sDis);
            f("sDir", sDir);
            return f("slideFingers", slideFingers);
        case ActionType::MultiPress:
            return f("multiPressFingers", multiPressFingers);
        case ActionType::UVScroll:
            f("USpeed", USpeed);
            return f("VSpeed", VSpeed);
        case ActionType::Gyroscope:
            return f("gyroscopeAxis", gyroscopeAxis);
        case ActionType::Rotate:
            return f("reversal", reversal);
        case ActionType::Erasure:
            f("addDragMoveID", addDragMoveID);
            return f("erasure", erasure);
        case ActionType::GyroscopePro:
            return f.Optional("gyroPro", gyroPro);
        case ActionType::GyroAttitude:
            f("checkAxis", checkAxis);
            return f("gyroFactor", gyroFactor);
        case ActionType::NativeKeyDown:
            return f("nativeKey", nativeKey);
        case ActionType::ErasureTarget:
            f("erasurePos", erasurePos);
            f("erasureAction", erasureAction);
            return f.Optional("erasureWithOutPointer", erasureWithOutPointer);
        case ActionType::DrawLine:
            if (f.Lacks("linePoints"))
                return;
            f("linePoints", linePointsId);
            return f.Optional("linePointColor", linePointColor);
        default:
            return;
        }
    }
};

struct Clause {
    bool failBreak = false; // an event whose conditions fail still leads to the next clause
    std::vector<ZuEvent> events;

    void Keys(auto& f) {
        f("failBreak", failBreak);
        if (f.Lacks("events"))
            f.Sole(events); // the short form: the clause is its only event
        else
            f("events", events);
    }
};

struct TriggerInfo {
    int id = 0;
    bool goalItem = false;
    bool isOperateTarget = false;
    int goalItemLevel = 0; // above 0, a curio for the museum
    int belongTo = -1;     // the question that the goal answers
    bool showAsImg = false;
    bool unkownGoalItem = false;
    bool isTrueGoal = false;
    bool loopLogic = false; // the first clause follows the last
    std::vector<Clause> clauses;

    void Keys(auto& f) {
        const bool hasFlags = !f.reads || f.dialect.hasGoalFlags;
        f("id", id);
        f("goalItem", goalItem);
        if (hasFlags)
            f.Optional("isOperateTarget", isOperateTarget);
        f.Optional("goalItemLevel", goalItemLevel);
        if (f.dialect.hasQuestions && (!f.reads || goalItem)) {
            f("belongTo", belongTo);
            f("showAsImg", showAsImg);
        }
        if (hasFlags) {
            f.Optional("unkownGoalItem", unkownGoalItem);
            f.Optional("isTrueGoal", isTrueGoal);
        }
        f("loop", loopLogic);
        f.Optional("clauses", clauses);
    }
};

} // namespace vistrel::scenes
