#pragma once

#include "modes/scenes/engine/ZuTrigger.h"
#include "modes/scenes/format/SceneLevel.h"

namespace vistrel::scenes {

// One animation of a clip, on the clip's node, which scripts name by its id.
class BaseAnimation_Trigger : public Component {
public:
    BaseAnimation_Trigger(ZuTrigger& clip, const anim::Common& entry)
        : animID(entry.animID), autoPlay(entry.autoPlay), clip(clip) {}

    const int animID;
    bool autoPlay;

    // From a play until it ends, or is stopped or killed.
    bool OnPlayMode() const { return onPlayMode; }

    // Once it is on its node: starts one that plays by itself, unless it had stopped when the scene was saved.
    virtual void Begin(const DecodeClipData* saved);
    // Ignored while it plays. The completion may be empty.
    virtual void PlayAnimation(Action onComplete) = 0;
    // For the kinds that have several animations.
    virtual void PlayNamed(const std::string& /*name*/, int /*loop*/) {}
    // Back to its start.
    virtual void StopAnimation() = 0;
    // Stays where it is, and never completes.
    virtual void KillAnimation() { onPlayMode = false; }
    virtual void PauseAnimation() {}
    virtual void ResumeAnimation() {}

    // For saving: whether a script has started it and it is going to end, and the jump to that end.
    virtual bool IsPending() const { return false; }
    virtual void Finish() {}
    // Replaces what it changes by the value from which it starts.
    virtual void PutStartInto(ClipPose&) const {}

    virtual void RestartValue() {}

    // Spares: nothing in the game calls these.

    // For an editor: its entry, and taking the clip as it is now for its end. The tools so far write back what they
    // read.
    virtual ClipAnimationInfo GetClipAnimation() const = 0;

protected:
    ZuTrigger& clip;
    bool onPlayMode = false;
};

// Null for an entry of an unknown kind.
BaseAnimation_Trigger* AddClipAnimation(ZuTrigger& clip, const ClipAnimationInfo& info, const DecodeClipData* saved);
// In the order of the clip's record.
std::vector<BaseAnimation_Trigger*> AnimationsOf(const Node& clip);

} // namespace vistrel::scenes
