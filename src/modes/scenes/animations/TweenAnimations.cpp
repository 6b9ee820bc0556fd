/*
 * Runs the animations that tween one part of a clip's pose. The base class wraps a subclass's Pass
 * into a sequence with delays, loops and completion, and the subclasses supply just the tween
 * towards their end value. `start` holds the pose to which StopAnimation returns that one part.
 */
#include "modes/scenes/animations/TweenAnimations.h"

#include "modes/scenes/engine/ClipImage.h"

namespace vistrel::scenes {
namespace {

constexpr float shortestSeconds = 0.1f;

} // namespace

// A hidden clip may have been moved before it is first shown.
void TweenAnimation::Wake() {
    // While a sequence is active the pose may be half way, so it must not become the new start.
    if (!seq.IsActive())
        start = clip.Pose();
}

void TweenAnimation::PlayAnimation(Action onComplete) {
    if (onPlayMode)
        return;
    anim::Tweened& timing = Timing();
    timing.duration = std::max(timing.duration, shortestSeconds);
    const Tween pass = Pass(timing.duration).SetEase(timing.curve);
    // With an empty pass nothing starts: onPlayMode stays false and the completion is not called.
    if (!pass.IsActive())
        return;

    onPlayMode = true;
    isPaused = false;
    // Has to be read before onComplete is moved into the callback below. Negative loops never
    // reach an end, so nobody can wait for them.
    isAwaited = onComplete && timing.loops >= 0;
    // The delays lie inside the looped sequence, so they recur: waits of 1 and 0.5 around a pass
    // of 2 seconds make 10.5 seconds in three loops.
    seq = tween::Sequence(this).Wait(timing.startDelayTime).Append(pass).Wait(timing.endDelayTime);
    seq.SetLoops(timing.loops, timing.loopType).OnComplete([this, onComplete = std::move(onComplete)] {
        if (Timing().autoKill)
            StopAnimation();
        // Cleared before the completion runs, so that it can play the animation again.
        onPlayMode = false;
        Invoke(onComplete);
    });
}

void TweenAnimation::KillAnimation() {
    onPlayMode = false;
    seq.Kill();
}

void TweenAnimation::StopAnimation() {
    KillAnimation();
    // Starts from the current pose, so parts that other animations change keep their values.
    ClipPose pose = clip.Pose();
    PutStartInto(pose);
    clip.SetPose(pose);
}

void TweenAnimation::PauseAnimation() {
    isPaused = true;
    seq.Pause();
}

void TweenAnimation::ResumeAnimation() {
    isPaused = false;
    seq.Resume();
}

Tween DoMove_Trigger::Pass(float seconds) {
    return tween::Move(GetNode(), {entry.endPos.x, entry.endPos.y}, seconds);
}

Tween DoRotate_Trigger::Pass(float seconds) {
    // Beyond a full circle the angles themselves are tweened, so going from 0 to 720 really turns
    // twice. Only z decides which way is taken.
    if (std::abs(entry.endRotate.z) <= 360)
        return tween::Rotate(GetNode(), entry.endRotate, seconds);
    const auto get = [this] { return GetNode().Euler(); };
    return tween::To(this, get, [this](Vec3 euler) { clip.ChangeRotate(euler); }, entry.endRotate, seconds);
}

Tween DoScale_Trigger::Pass(float seconds) {
    const auto get = [this] { return clip.Scale(); };
    return tween::To(this, get, [this](Vec3 scale) { clip.ChangeScale(scale); }, entry.endScale, seconds);
}

Tween DOColor_Trigger::Pass(float seconds) {
    return tween::Tint(clip.Img(), entry.endColor, seconds);
}

Tween DoPath_Trigger::Pass(float seconds) {
    std::vector<Vec2> points;
    // The numbers are x and y in turn, and an odd one at the end is ignored: 1, 2, 3, 4, 5 gives
    // (1, 2) and (3, 4).
    for (size_t i = 0; i + 1 < entry.wayPoints.size(); i += 2)
        points.push_back({entry.wayPoints[i], entry.wayPoints[i + 1]});
    // A curve needs two points. A single one becomes a straight move, and none gives the empty
    // tween that PlayAnimation turns away.
    if (points.size() < 2)
        return points.empty() ? Tween() : tween::Move(GetNode(), points.front(), seconds);
    return tween::FollowPath(GetNode(), std::move(points), seconds, PathType::CatmullRom, entry.closePath);
}

} // namespace vistrel::scenes
