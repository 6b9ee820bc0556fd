// How each kind of condition is judged.

#include "engine/base/Time.h"
#include "engine/input/Device.h"
#include "engine/input/Input.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/engine/DecodePage.h"
#include "modes/scenes/format/Script.h"

#include <ranges>

namespace vistrel::scenes {
namespace {

// `otherwise` is the answer to a comparison that does not exist.
template <class T> bool Compare(T measured, CompareType type, T given, bool otherwise) {
    switch (type) {
    case CompareType::Less:
        return measured < given;
    case CompareType::Greater:
        return measured > given;
    case CompareType::Equals:
        return measured == given;
    case CompareType::LessEquals:
        return measured <= given;
    case CompareType::GreaterEquals:
        return measured >= given;
    case CompareType::NoEquals:
        return measured != given;
    }
    return otherwise;
}

// A room that is not shown still lies behind the one that is.
bool IsInReach(const ZuTrigger& tested, const ZuTrigger& other) {
    const DecodePage* room = other.GetNode().GetAbove<DecodePage>();
    return !room || room->Info().isActive || room == tested.GetNode().GetAbove<DecodePage>();
}

bool IsContact(const ZuTrigger& tested, const ZuTrigger& other) {
    return other.GetNode().IsActive() && other.Img().takesTaps && IsInReach(tested, other) &&
           tested.GetNode().WorldBounds().Overlaps(other.GetNode().WorldBounds());
}

struct Judge {
    ConditionState operator()(const condition::DurationTime& c) const { return Wait(self.conditionTimer, c.dTime); }

    ConditionState operator()(const condition::DurationTimePro& c) const {
        return Wait(self.conditionTimerPro, c.durTime);
    }

    ConditionState operator()(const condition::StateCheck& c) const {
        const auto holds = [this](const StateTrigger& test) {
            const ZuTrigger* clip = budget.Spend() ? Find(test.targetID) : nullptr;
            return clip && Compare(clip->stateValue, test.compareType, test.stateValue, true);
        };
        for (const StateCheckTrigger& check : c.stateCheckTriggers) {
            if (!budget.Spend())
                break;
            if (std::ranges::all_of(check.stateTriggers, holds))
                return Take(check.results);
        }
        return ConditionState::Fail;
    }

    ConditionState operator()(const condition::ContactCheck& c) const {
        for (const ContactCheckTrigger& check : c.contactTriggers) {
            if (!budget.Spend())
                break;
            const ZuTrigger* tested = check.contactItemsID.empty() ? nullptr : Find(check.contactItemsID.front());
            const auto touches = [&](int id) { return budget.Spend() && Find(id) && IsContact(*tested, *Find(id)); };
            if (tested && std::ranges::any_of(check.contactItemsID | std::views::drop(1), touches))
                return Take(check.results);
        }
        self.Scene().host.ContactMissed();
        return ConditionState::Fail;
    }

    ConditionState operator()(const condition::TransformCheck& c) const {
        const auto holds = [this](const TransformTrigger& test) {
            const ZuTrigger* clip = budget.Spend() ? Find(test.targetID) : nullptr;
            return clip && Compare(ComponentOf(clip->GetTransformValue(test.tsfType), test.axis), test.compareType,
                                   test.tsfValue, true);
        };
        for (const TransformCheckTrigger& check : c.tsfTriggers) {
            if (!budget.Spend())
                break;
            const auto failed = std::ranges::find_if_not(check.tsfTriggers, holds);
            if (failed == check.tsfTriggers.end())
                return Take(check.results);
            if (!Find(failed->targetID))
                break;
        }
        return ConditionState::Fail;
    }

    ConditionState operator()(const condition::MultiTouch& c) const {
        const int fingers = static_cast<int>(Input::I().Touches().size());
        return If(Compare(fingers, c.multiTouch.compareType, c.multiTouch.touchCount, false));
    }

    ConditionState operator()(const condition::VisibleFrom& c) const {
        const int corners = self.Scene().CountCornersVisibleFrom(self.GetNode());
        return If(Compare(corners, c.visibleFrom.compareType, c.visibleFrom.corners, false));
    }

    ConditionState operator()(const condition::SupportsGyroscope& c) const {
        return If(Device::I().hasGyroscope == c.supportGyro);
    }

    ConditionState operator()(const condition::GoalItemTipsUnlock& c) const {
        return If(self.Scene().host.GoalItemTipsUnlock(c.goalTarId));
    }

    ConditionState operator()(const UnknownKind&) const { return ConditionState::Success; }

    static ConditionState If(bool holds) { return holds ? ConditionState::Success : ConditionState::Fail; }

    static ConditionState Wait(float& timer, float seconds) {
        timer += Time::Delta();
        return timer >= seconds ? ConditionState::Success : ConditionState::Runing;
    }

    ConditionState Take(const Results& results) const {
        if (!results.empty())
            pending.push_back(&results);
        return ConditionState::Success;
    }

    const ZuTrigger* Find(int id) const { return self.Scene().GetTriggerScriptByID(id); }

    ZuTrigger& self;
    std::vector<const Results*>& pending;
    ScriptBudget& budget = self.Scene().budget;
};

} // namespace

ConditionState ZuTrigger::CheckCondition(const ZuEvent& event, std::vector<const Results*>& pending) {
    ConditionState outcome = ConditionState::Success;
    for (const ConditionTrigger& condition : event.conditions) {
        outcome = scene.budget.Spend() ? std::max(outcome, std::visit(Judge{*this, pending}, condition.test))
                                       : ConditionState::Fail;
        if (outcome == ConditionState::Fail) {
            conditionTimer = 0;
            break;
        }
    }
    return outcome;
}

// Spares: nothing in the game calls these.
const ContactCheckTrigger* ZuTrigger::CheckCondition_ContactCheck1(std::span<const ContactCheckTrigger> checks) const {
    for (const ContactCheckTrigger& check : checks) {
        const std::vector<int>& ids = check.contactItemsID;
        const ZuTrigger* tested = ids.size() < 2 ? nullptr : scene.GetTriggerScriptByID(ids.front());
        const auto isHit = [&](int id) {
            const ZuTrigger* other = scene.GetTriggerScriptByID(id);
            const Node& node = tested->GetNode();
            return other && (other->IsUnder(Screen::I().ToPixel(node.WorldPosition())) ||
                             other->IsUnder(Screen::I().ToPixel(node.WorldBounds().Center())));
        };
        if (tested && std::ranges::all_of(ids | std::views::drop(1), isHit))
            return &check;
    }
    return nullptr;
}

} // namespace vistrel::scenes
