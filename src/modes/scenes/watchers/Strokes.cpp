#include "modes/scenes/watchers/Strokes.h"

#include "engine/base/Time.h"
#include "engine/input/Input.h"
#include "modes/scenes/engine/AdditionActions.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ClipScene.h"

namespace vistrel::scenes::watch {
namespace {

bool IsTouched(const ZuTrigger& trigger) {
    return trigger.operationState != ZuTrigger::Operation::Released;
}

int SignBeyond(float value, float limit) {
    return value > limit ? 1 : value < -limit ? -1 : 0;
}

void Rub(ZuTrigger& trigger, const Clause& clause, ZuEvent& event, const scenes::Erasure& erasure, Vec2 position) {
    ZuTrigger::Rubbing& rubbing = trigger.rubbing;
    rubbing.eratimmer += Time::Delta();
    if (rubbing.eratimmer <= erasure.offTime)
        return;
    rubbing.eratimmer = 0;
    const int stroke = StrokeOf(position - std::exchange(rubbing.checkDrag, position), erasure);
    int& last = erasure.dir == ErasureDir::UD ? rubbing.lastVertical : rubbing.lastHorizontal;
    if (stroke == 0 || std::exchange(last, stroke) == stroke)
        return;
    trigger.Test(clause, event);
    FeedAdditionActions(trigger.Scene(), event, static_cast<float>(stroke));
}

} // namespace

int StrokeOf(Vec2 way, const scenes::Erasure& erasure) {
    if (erasure.dir == ErasureDir::UD)
        return SignBeyond(-way.y, erasure.disLimit);
    if (erasure.dir == ErasureDir::LR)
        return SignBeyond(way.x, erasure.disLimit);
    return way.Length() >= erasure.disLimit ? SignBeyond(way.x, 0) : 0;
}

void Rotate::Step(ZuTrigger& trigger, Clause&, ActionType kind) {
    if (!IsTouched(trigger))
        return;
    ZuEvent& event = *trigger.FirstEvent(kind);
    const Vec2 arm = Input::I().PointerPixel() - Screen::I().ToPixel(trigger.GetNode().WorldPosition());
    const float angle = Degrees(std::atan2(arm.y, arm.x));
    if (circle.Keep()) {
        lastAngle = angle;
        StartAdditionActions(event);
    }
    const float turn = DeltaDegrees(std::exchange(lastAngle, angle), angle);
    FeedAdditionActions(trigger.Scene(), event, event.reversal ? -turn : turn);
}

void Erasure::Step(ZuTrigger& trigger, Clause& clause, ActionType kind) {
    if (!IsTouched(trigger))
        return;
    ZuEvent& event = *trigger.FirstEvent(kind);
    if (trigger.operationState == ZuTrigger::Operation::Dragging)
        if (ZuTrigger* tool = trigger.Scene().GetTriggerScriptByID(event.addDragMoveID))
            trigger.dragList.Add(*tool, false);
    Rub(trigger, clause, event, event.erasure, Input::I().PointerPixel());
}

void ErasureTarget::Step(ZuTrigger& trigger, Clause& clause, ActionType kind) {
    ZuEvent& event = *trigger.FirstEvent(kind);
    const Vec2 position = trigger.GetNode().Position();
    if ((IsTouched(trigger) || event.erasureWithOutPointer) && event.erasurePos.Contains(position))
        Rub(trigger, clause, event, event.erasureAction, position);
}

void DrawLine::Step(ZuTrigger& trigger, Clause& clause, ActionType kind) {
    ZuEvent& event = *trigger.FirstEvent(kind);
    if (std::exchange(line, &event) != &event) {
        points.clear();
        Restart();
        for (const int id : event.linePointsId)
            if (ZuTrigger* clip = trigger.Scene().GetTriggerScriptByID(id))
                points.push_back({clip, clip->Img().color});
    }

    const std::vector<vistrel::Touch>& fingers = Input::I().Touches();
    const bool goesOn = IsTouched(trigger) && fingers.size() == 1 && Follow(fingers.front().screenPixel);
    if (goesOn ? curLineIndex < std::ssize(points) : curLineIndex == 0)
        return;
    Restart();
    if (goesOn)
        return trigger.Test(clause, event);
    for (const Point& point : points)
        point.clip->ChangeColor(point.ownColor);
    trigger.Break(clause);
}

void DrawLine::Restart() {
    curLineIndex = 0;
    lastLineHit = noPoint;
}

bool DrawLine::Follow(Vec2 screenPixel) {
    const auto under = std::ranges::find_if(points, [world = Screen::I().ToWorld(screenPixel)](const Point& point) {
        const Node& node = point.clip->GetNode();
        return node.LocalRect().Contains(node.ToLocal(world));
    });
    const int index = under == points.end() ? noPoint : static_cast<int>(under - points.begin());
    if (index == lastLineHit)
        return true;
    if (index != noPoint && index != curLineIndex)
        return curLineIndex == 0;
    lastLineHit = index;
    if (index == noPoint)
        return true;
    ++curLineIndex;
    under->clip->ChangeColor(line->linePointColor);
    return true;
}

} // namespace vistrel::scenes::watch
