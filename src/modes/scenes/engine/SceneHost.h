#pragma once

#include "engine/base/Math.h"
#include "modes/scenes/format/Kinds.h"

namespace vistrel::scenes {

class ZuTrigger;
namespace result {
struct InvokeAction;
}

// What a scene asks of the window in which it is played. A window overrides what it has; the rest does nothing.
class SceneHost {
public:
    // A clip has its script, and not yet its animations. This is where goals join the bar, or turn out to be found.
    virtual void ClipLoaded(ZuTrigger&) {}

    // An open goal has been tapped. When it may not be found now, the tap is an ordinary one.
    virtual bool CanClickGoalItem(ZuTrigger&) { return true; }
    // It has been found. Its GoalItemFound and Hide events run right after this.
    virtual void ClickGoalItemHandle(ZuTrigger&) {}
    // A script has hidden it as completed.
    virtual void FixgameGoalItemFound(ZuTrigger&) {}
    virtual void ShowingItemForbid(int /*goalId*/) {}
    virtual void ShowingItemFree() {}
    virtual bool GoalItemTipsUnlock(int /*goalId*/) const { return false; }

    // A finger has left a clip.
    virtual void CloseTips() {}
    // A contact condition has failed.
    virtual void ContactMissed() {}

    virtual void PlaySound(const std::string& /*name*/, bool /*loop*/) {}
    // Stops, pauses or resumes a sound of the game's audio manager.
    virtual void OperateSound(const std::string& name, AnimationOperationType operation);
    virtual void Blink(Vec3 /*seconds*/) {}
    virtual void InvokeAction(const result::InvokeAction&) {}
    virtual void SetImmovableItem(ZuTrigger&) {}
    // A script has cost more than any level needs. What was downloaded must not be kept.
    virtual void ScriptOverran() {}

protected:
    ~SceneHost() = default;
};

} // namespace vistrel::scenes
