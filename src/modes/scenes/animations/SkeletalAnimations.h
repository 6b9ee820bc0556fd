#pragma once

#include "modes/scenes/animations/BaseAnimation_Trigger.h"

namespace vistrel {
class Skeleton;
}

namespace vistrel::scenes {

// One animation of the skeleton on the clip's child "Armature". Several may share that child, and only the one that
// made it hears of completions.
class DoAnim_Trigger : public BaseAnimation_Trigger {
public:
    DoAnim_Trigger(ZuTrigger& clip, const anim::Armature& entry) : BaseAnimation_Trigger(clip, entry), entry(entry) {}

    bool flipX = false;
    bool flipY = false;
    bool insetFlip = false; // a named play only mirrors
    float stopByTime = 0;   // above 0, every play shows that moment and stands still

    void Begin(const DecodeClipData* saved) override;
    void PlayAnimation(Action onComplete) override;
    // Always its own animation, whatever the name.
    void PlayNamed(const std::string& name, int loop) override;
    void StopAnimation() override;
    bool IsPending() const override;
    void Finish() override;

    // Spares: nothing in the game calls these.
    ClipAnimationInfo GetClipAnimation() const override { return {entry}; }

private:
    void Show(int times, bool onlyMirrors);
    void OnAnimationEventHandler();

    anim::Armature entry;
    Ref<Skeleton> mechaArmatureComp;
    bool hearsCompletion = false;
    Action thisAct;
};

// Any animation of the skeleton on the clip's child "Anim", for a number of cycles.
class DoSpineAnim_Trigger : public BaseAnimation_Trigger {
public:
    DoSpineAnim_Trigger(ZuTrigger& clip, const anim::Spine& entry) : BaseAnimation_Trigger(clip, entry), entry(entry) {}

    void Begin(const DecodeClipData* saved) override;
    // Starts again when it is playing already.
    void PlayAnimation(Action onComplete) override;
    void PlayNamed(const std::string& name, int loop) override;
    void StopAnimation() override;
    bool IsPending() const override;
    void Finish() override;

    // Spares: nothing in the game calls these.
    ClipAnimationInfo GetClipAnimation() const override;

private:
    Routine DelayStartAnim();
    void OnAnimationComplete();
    void Complete();

    anim::Spine entry;
    Ref<Skeleton> m_AnimComp;
    bool ownsTrack = false;
    int m_CompletedAnimCount = 0;
    int m_TargetAnimCount = 0;
    Action thisAct;
};

} // namespace vistrel::scenes
