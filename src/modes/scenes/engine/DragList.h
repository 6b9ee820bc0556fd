#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "modes/scenes/format/Kinds.h"

#include <optional>

namespace vistrel::scenes {

class ZuTrigger;
namespace result {
struct AddToDragList;
}

// The one clip that a trigger carries along with the finger that is on the trigger's own clip.
class DragList {
public:
    // So that the finger does not hide it.
    static constexpr float heightAboveFinger = 100;

    void Add(ZuTrigger& clip, const result::AddToDragList& how);
    // With the direction, the follower and the bounds of the last time.
    void Add(ZuTrigger& clip, bool movesScene);
    void Remove(ZuTrigger& clip);
    bool IsEmpty() const { return !dragItem; }
    // Puts the clip back in its drawing place. Its scale, the follower and the bounds stay.
    void Drop();

    // When the finger has moved.
    void FollowDragHandle();
    // Each frame: a drag that moves the scene goes on under a resting finger.
    void MoveSceneCanvas();

private:
    Ref<ZuTrigger> dragItem;
    Ref<ZuTrigger> dragWithItem;
    DragDirection dragDir = DragDirection::All;
    std::optional<Rect> bounds;
    bool canMoveScene = false;
    int lastSibingIndex = 0;
};

} // namespace vistrel::scenes
