#pragma once

#include "modes/scenes/animations/BaseAnimation_Trigger.h"

namespace vistrel::scenes {

// Changes one part of a clip's pose, from wherever that is when it plays.
class TweenAnimation : public BaseAnimation_Trigger {
public:
    TweenAnimation(ZuTrigger& clip, const anim::Tweened& entry)
        : BaseAnimation_Trigger(clip, entry), start(clip.Pose()) {}

    void Wake() override;
    void PlayAnimation(Action onComplete) override;
    void StopAnimation() override;
    void KillAnimation() override;
    void PauseAnimation() override;
    void ResumeAnimation() override;
    bool IsPending() const override { return onPlayMode && isAwaited && !isPaused; }
    void Finish() override { seq.Complete(); }

protected:
    virtual anim::Tweened& Timing() = 0;
    // One run, without its delays. Empty when there is nothing to play.
    virtual Tween Pass(float seconds) = 0;

    ClipPose start;

private:
    Tween seq;
    bool isAwaited = false;
    bool isPaused = false;
};

// `part` is what it changes of the pose.
template <class Entry, auto part> class TweenAnimationOf : public TweenAnimation {
public:
    TweenAnimationOf(ZuTrigger& clip, const Entry& entry) : TweenAnimation(clip, entry), entry(entry) {}

    void PutStartInto(ClipPose& pose) const override { pose.*part = start.*part; }

    // Spares: nothing in the game calls these.
    ClipAnimationInfo GetClipAnimation() const override { return {entry}; }

protected:
    anim::Tweened& Timing() override { return entry; }

    Entry entry;
};

class DoMove_Trigger : public TweenAnimationOf<anim::Move, &ClipPose::position> {
public:
    using TweenAnimationOf::TweenAnimationOf;
    void RestartValue() override { entry.endPos = clip.GetTransformValue(TransformType::Position); }

private:
    Tween Pass(float seconds) override;
};

// The short way, unless it turns by more than a full circle.
class DoRotate_Trigger : public TweenAnimationOf<anim::Rotate, &ClipPose::rotation> {
public:
    using TweenAnimationOf::TweenAnimationOf;
    void RestartValue() override { entry.endRotate = clip.Pose().rotation; }

private:
    Tween Pass(float seconds) override;
};

class DoScale_Trigger : public TweenAnimationOf<anim::Scale, &ClipPose::scale> {
public:
    using TweenAnimationOf::TweenAnimationOf;
    void RestartValue() override { entry.endScale = clip.Scale(); }

private:
    Tween Pass(float seconds) override;
};

class DOColor_Trigger : public TweenAnimationOf<anim::Tint, &ClipPose::color> {
public:
    using TweenAnimationOf::TweenAnimationOf;
    void RestartValue() override { entry.endColor = clip.Pose().color; }

private:
    Tween Pass(float seconds) override;
};

class DoPath_Trigger : public TweenAnimationOf<anim::Path, &ClipPose::position> {
public:
    using TweenAnimationOf::TweenAnimationOf;
    void RestartValue() override { entry.wayPoints.clear(); }

private:
    Tween Pass(float seconds) override;
};

} // namespace vistrel::scenes
