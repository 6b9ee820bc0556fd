#include "modes/scenes/watchers/Fingers.h"

#include "core/base/Debuger.h"
#include "engine/base/Time.h"
#include "engine/input/Input.h"
#include "modes/scenes/engine/AdditionActions.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/engine/EventsOf.h"

namespace vistrel::scenes::watch {
namespace {

constexpr float zoomPerPixel = 0.2f;

int FingerCount() {
    return static_cast<int>(Input::I().Touches().size());
}

Vec2 FingerPixel(int index) {
    return Input::I().Touches()[index].screenPixel;
}

float FingerDistance() {
    return (FingerPixel(1) - FingerPixel(0)).Length();
}

std::string Where(int finger) {
    return Concat("(", FingerPixel(finger).x, ", ", FingerPixel(finger).y, ")");
}

bool IsUnderFingers(const ZuTrigger& trigger, int count) {
    for (int finger = 0; finger < count; ++finger)
        if (!trigger.IsUnder(FingerPixel(finger)))
            return false;
    return true;
}

// As IsUnder, telling the log what the finger has met.
bool IsPressedBy(const ZuTrigger& trigger, int finger) {
    Debuger::Log("触摸位置", Where(finger));
    bool isHit = false;
    for (const Node* hit : Input::I().RayCast(FingerPixel(finger)))
        if (hit == &trigger.GetNode())
            isHit = true;
        else
            Debuger::Log("触摸非目标");
    Debuger::Log(isHit ? "触摸目标物体" + trigger.GetNode().name : "没遇触摸到");
    return isHit;
}

} // namespace

void MultiFinger::Step(ZuTrigger& trigger, Clause& clause, ActionType kind) {
    for (ZuEvent& event : EventsOf(clause, kind))
        if (FingerCount() >= event.fingers && IsUnderFingers(trigger, event.fingers))
            trigger.Test(clause, event);
}

void MultiSlide::Step(ZuTrigger& trigger, Clause& clause, ActionType kind) {
    auto events = EventsOf(clause, kind) |
                  std::views::filter([](const ZuEvent& event) { return event.slideFingers == FingerCount(); });
    if (FingerCount() == 0 || events.empty())
        return;
    if (fingers != FingerCount())
        slide.End();
    if (!slide.IsRunning() && !IsUnderFingers(trigger, FingerCount()))
        return StartAdditionActions(events.front());
    const Vec2 first = FingerPixel(0);
    const Vec2 second = FingerPixel(FingerCount() > 1 ? 1 : 0);
    if (slide.Keep()) {
        fingers = FingerCount();
        beginPos = lastPos = first;
        beginPos1 = lastPos1 = second;
    }
    const Vec2 firstStep = first - std::exchange(lastPos, first);
    const Vec2 secondStep = second - std::exchange(lastPos1, second);
    const Vec2 way = first - beginPos;

    for (ZuEvent& event : events) {
        const Vec2 step = firstStep * SignsOf(event.sDir);
        FeedAdditionActions(trigger.Scene(), event, (step.x + step.y) * Time::Delta());

        bool hasSlid = HasSlid(way, event.sDir, event.sDis);
        if (event.sDir == Direction::OppositeHorizontal || event.sDir == Direction::RelativeHorizontal) {
            const bool spreads = event.sDir == Direction::OppositeHorizontal;
            const float firstSign = (beginPos.x < beginPos1.x) == spreads ? -1 : 1;
            hasSlid = fingers > 1 && way.x * firstSign > event.sDis && (second - beginPos1).x * -firstSign > event.sDis;
            if (spreads && trigger.Scene().dialect.spreadsAtOnce)
                hasSlid = fingers > 1 && firstStep.x * firstSign > 0 && secondStep.x * firstSign < 0;
        }
        if (hasSlid)
            trigger.Test(clause, event);
    }
}

void MultiPress::Step(ZuTrigger& trigger, Clause& clause, ActionType kind) {
    if (FingerCount() == 0)
        return;
    for (ZuEvent& event : EventsOf(clause, kind)) {
        if (FingerCount() != event.multiPressFingers) {
            Debuger::Log("手指数目不对");
            continue;
        }
        const auto isPressed = [&](int finger) { return IsPressedBy(trigger, finger); };
        if (!std::ranges::all_of(std::views::iota(0, FingerCount()), isPressed)) {
            if (press.End())
                trigger.Break(clause);
            continue;
        }
        Debuger::Log("都触摸到");
        if (press.Keep())
            trigger.ClearConditionTimer();
        trigger.Test(clause, event, Rule::Held);
    }
}

void DoubleFingerZoom::Step(ZuTrigger& trigger, Clause& clause, ActionType kind) {
    if (FingerCount() != 2)
        return;
    ZuEvent& event = *trigger.FirstEvent(kind);
    if (!pinch.IsRunning() && (FingerDistance() == 0 || !IsUnderFingers(trigger, 2)))
        return StartAdditionActions(event);
    if (pinch.Keep()) {
        preDis = FingerDistance();
        Debuger::Log("初始1***", Where(0), "初始2***", Where(1));
    }
    const float scaleFac = FingerDistance() / preDis;
    Debuger::Log("移动***", Where(0), "移动***", Where(1), scaleFac >= 1 ? "增量" : "增量-", scaleFac);
    FeedAdditionActions(trigger.Scene(), event, scaleFac >= 1 ? scaleFac : -scaleFac);
    trigger.Test(clause, event);
}

void DoubleFingerZoomPro::Step(ZuTrigger& trigger, Clause& clause, ActionType kind) {
    if (FingerCount() != 2) {
        isOnClip = false;
        doubleTouchLastDis.reset();
        return trigger.Break(clause);
    }
    const TouchPhase firstPhase = Input::I().Touches()[0].phase;
    const TouchPhase secondPhase = Input::I().Touches()[1].phase;
    const bool begins = secondPhase == TouchPhase::Began;
    if (begins) {
        const ZuTrigger* first = ClipScene::UiHitted(FingerPixel(0));
        isOnClip = (first ? first : ClipScene::UiHitted(FingerPixel(1))) == &trigger;
    }

    ZuEvent& event = *trigger.FirstEvent(kind);
    if (std::vector<const Results*> unused; trigger.CheckCondition(event, unused) == ConditionState::Fail)
        return;
    if (begins && !isOnClip)
        trigger.Break(clause);
    if (!isOnClip)
        return;
    if (!begins && (firstPhase == TouchPhase::Moved || secondPhase == TouchPhase::Moved)) {
        const float distance = FingerDistance();
        const float growth = distance - std::exchange(doubleTouchLastDis, distance).value_or(distance);
        FeedAdditionActions(trigger.Scene(), event, Time::Delta() * growth * zoomPerPixel);
    }
    if (secondPhase == TouchPhase::Ended) {
        doubleTouchLastDis.reset();
        trigger.Test(clause, event);
    }
}

} // namespace vistrel::scenes::watch
