#include "modes/scenes/engine/DragList.h"

#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/format/Results.h"

namespace vistrel::scenes {
namespace {

void HangAbove(Node& clip, Vec2 world) {
    clip.SetWorldPosition(world);
    clip.SetY(clip.Position().y + DragList::heightAboveFinger);
}

void SetWorldComponent(Node& node, float Vec2::* axis, float value) {
    Vec2 world = node.WorldPosition();
    world.*axis = value;
    node.SetWorldPosition(world);
}

} // namespace

void DragList::Add(ZuTrigger& clip, const result::AddToDragList& how) {
    dragDir = how.dragDir;
    if (how.dragWithItemID != 0)
        dragWithItem = clip.Scene().GetTriggerScriptByID(how.dragWithItemID);
    bounds = how.limitDrag ? std::optional(how.bounds) : std::nullopt;
    Add(clip, how.moveCanvas);
}

void DragList::Add(ZuTrigger& clip, bool movesScene) {
    if (const float scale = clip.Scene().dialect.liftedScale; scale > 0)
        clip.ChangeScale({scale, scale, scale});
    dragItem = clip;
    canMoveScene = movesScene;
    lastSibingIndex = clip.GetNode().SiblingIndex();
    clip.GetNode().MoveToFront();
    FollowDragHandle();
}

void DragList::Remove(ZuTrigger& clip) {
    if (dragItem != &clip)
        return;
    Drop();
    if (clip.Scene().dialect.liftedScale > 0)
        clip.ChangeScale({1, 1, 1});
    dragWithItem = nullptr;
    bounds.reset();
}

void DragList::Drop() {
    ZuTrigger* clip = std::exchange(dragItem, {}).Get();
    if (!clip)
        return;
    canMoveScene = false;
    clip->GetNode().SetSiblingIndex(lastSibingIndex);
}

void DragList::FollowDragHandle() {
    ZuTrigger* clip = dragItem.Get();
    if (!clip || canMoveScene)
        return;
    clip->ShowItem();

    const Input& input = Input::I();
    const bool followsLast = clip->Scene().dialect.followsLastFinger && !input.Touches().empty();
    const Vec2 finger = Screen::I().ToWorld(followsLast ? input.Touches().back().screenPixel : input.PointerPixel());
    Node& node = clip->GetNode();
    if (dragDir == DragDirection::All) {
        HangAbove(node, finger);
        if (dragWithItem)
            dragWithItem->GetNode().SetWorldPosition(finger);
    } else if (dragDir == DragDirection::Horizontal || dragDir == DragDirection::Vertical) {
        const auto axis = dragDir == DragDirection::Horizontal ? &Vec2::x : &Vec2::y;
        SetWorldComponent(node, axis, finger.*axis);
        if (bounds) {
            Vec2 position = node.Position();
            position.*axis = std::max(std::min(position.*axis, bounds->max.*axis), bounds->min.*axis);
            node.SetPosition(position);
        }
        if (dragWithItem)
            SetWorldComponent(dragWithItem->GetNode(), axis, node.WorldPosition().*axis);
    }
}

void DragList::MoveSceneCanvas() {
    ZuTrigger* clip = canMoveScene ? dragItem.Get() : nullptr;
    if (!clip)
        return;
    clip->ShowItem();
    HangAbove(clip->GetNode(), Screen::I().ToWorld(Input::I().PointerPixel()));
    if (clip->Scene().dialect.scrollsForDrags)
        clip->Scene().MoveSceneCanvas(*clip);
}

} // namespace vistrel::scenes
