#pragma once

// What must hold for an event to take effect. How each kind is judged is in engine/Conditions.cpp.

#include "modes/scenes/format/Results.h"

namespace vistrel::scenes {

struct StateTrigger {
    int targetID = 0;
    CompareType compareType = CompareType::Equals;
    int stateValue = 0;

    void Keys(auto& f) {
        f("targetID", targetID);
        f("compareType", compareType);
        f("stateValue", stateValue);
    }
};

// Holds when all its tests do.
struct StateCheckTrigger {
    std::vector<StateTrigger> stateTriggers;
    Results results;

    void Keys(auto& f) {
        f.Optional("stateTris", stateTriggers);
        f.Optional("results", results);
    }
};

// Holds when the first clip touches one of the others.
struct ContactCheckTrigger {
    std::vector<int> contactItemsID;
    Results results;

    void Keys(auto& f) {
        f.NullBelow(1, "consID", contactItemsID);
        f.Optional("results", results);
    }
};

struct TransformTrigger {
    int targetID = 0;
    TransformType tsfType = TransformType::Position;
    Axis axis = Axis::X;
    CompareType compareType = CompareType::Equals;
    float tsfValue = 0;

    void Keys(auto& f) {
        f("targetID", targetID);
        f("tsfType", tsfType);
        f("axis", axis);
        f("compareType", compareType);
        f("tsfValue", tsfValue);
    }
};

// Holds when all its tests do.
struct TransformCheckTrigger {
    std::vector<TransformTrigger> tsfTriggers;
    Results results;

    void Keys(auto& f) {
        f.Optional("tsfTris", tsfTriggers);
        f.Optional("results", results);
    }
};

struct MultiTouch {
    CompareType compareType = CompareType::Equals;
    int touchCount = 1;

    void Keys(auto& f) {
        f("compareType", compareType);
        f("touchCount", touchCount);
    }
};

struct VisibleFrom {
    CompareType compareType = CompareType::Equals;
    int corners = 4;

    void Keys(auto& f) {
        f("compareType", compareType);
        f("corners", corners);
    }
};

namespace condition {

struct DurationTime {
    float dTime = 0;
    bool perspective = false; // counts from the start of each hold

    void Keys(auto& f) {
        f("dTime", dTime);
        f("persp", perspective);
    }
};

// Of these three, the first check that holds adds its results to the event's.
struct StateCheck {
    std::vector<StateCheckTrigger> stateCheckTriggers;

    void Keys(auto& f) { f.Optional("scTris", stateCheckTriggers); }
};

struct ContactCheck {
    std::vector<ContactCheckTrigger> contactTriggers;

    void Keys(auto& f) { f.Optional("conTris", contactTriggers); }
};

struct TransformCheck {
    std::vector<TransformCheckTrigger> tsfTriggers;

    void Keys(auto& f) { f.Optional("tsfTris", tsfTriggers); }
};

struct DurationTimePro {
    float durTime = 0;

    void Keys(auto& f) { f("durTime", durTime); }
};

struct MultiTouch {
    scenes::MultiTouch multiTouch;

    void Keys(auto& f) { f.Optional("multiTouch", multiTouch); }
};

struct VisibleFrom {
    scenes::VisibleFrom visibleFrom;

    void Keys(auto& f) { f.Optional("visibleFrom", visibleFrom); }
};

struct SupportsGyroscope {
    bool supportGyro = false;

    void Keys(auto& f) { f("supportGyro", supportGyro); }
};

struct GoalItemTipsUnlock {
    int goalTarId = 0;

    void Keys(auto& f) { f("goalTarId", goalTarId); }
};

// In the order of ConditionType.
using Any = std::variant<DurationTime, StateCheck, ContactCheck, TransformCheck, DurationTimePro, MultiTouch,
                         VisibleFrom, SupportsGyroscope, GoalItemTipsUnlock, UnknownKind>;
static_assert(std::variant_size_v<Any> == static_cast<size_t>(ConditionType::Count) + 1);

} // namespace condition

struct ConditionTrigger {
    condition::Any test;

    void Keys(auto& f) { f.Kind("cdtType", test); }
};

} // namespace vistrel::scenes
