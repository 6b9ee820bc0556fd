/*
 * Steps a clip's image through a list of sprites on a timer. PlayAnimation resets the counters,
 * Update changes the sprite whenever the wait is over, and StopAnimation ends the play after the
 * last run. onPlayMode blocks a second play, while `play` decides whether Update moves at all, so
 * a pause clears just the latter.
 */
#include "modes/scenes/animations/DoFrameAnim_Trigger.h"

#include "engine/base/Time.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ClipScene.h"

namespace vistrel::scenes {
namespace {

constexpr float shortestInterval = 0.04f;

} // namespace

DoFrameAnim_Trigger::DoFrameAnim_Trigger(ZuTrigger& clip, const anim::Frames& entry)
    : BaseAnimation_Trigger(clip, entry), entry(entry), startSprite(clip.Img().sprite) {
    for (const std::string& name : entry.sprites)
        spriteAtlas.push_back(clip.Scene().Art().FindSprite(name));
}

void DoFrameAnim_Trigger::PlayAnimation(Action onComplete) {
    if (onPlayMode)
        return;
    // The timer starts full, so the start delay alone holds back the first change: with interval
    // 0.1 and delay 0.5 it comes after 0.5 seconds, not 0.6.
    timer = entry.interval;
    entry.interval = std::max(entry.interval, shortestInterval);
    tempAct = std::move(onComplete);
    startSprite = clip.Img().sprite;
    index = 0;
    runCount = 0;
    onPlayMode = play = startFrame = true;
}

void DoFrameAnim_Trigger::Update() {
    if (!play || spriteAtlas.size() < 2)
        return;
    const bool isLast = index + 1 == spriteAtlas.size();
    const float rest = startFrame ? entry.startDelayTime : isLast ? entry.startDelayTime + entry.endDelayTime : 0;
    timer += Time::Delta();
    if (timer < entry.interval + std::max(rest, 0.f))
        return;
    timer = 0;
    startFrame = false;
    index = isLast ? 0 : index + 1;
    // With three sprites and two loops the indexes set are 1, 2, 0, 1, 2; leaving the last one
    // again makes runCount 2 and stops. Zero or negative loops go on without end.
    runCount += isLast;
    if (entry.loops > 0 && runCount >= entry.loops)
        StopAnimation();
    else
        clip.Img().sprite = spriteAtlas[index];
}

// The completion comes first, so it cannot play the animation again.
void DoFrameAnim_Trigger::StopAnimation() {
    Invoke(tempAct);
    onPlayMode = play = false;
    if (entry.autoKill)
        clip.Img().sprite = startSprite;
}

void DoFrameAnim_Trigger::KillAnimation() {
    onPlayMode = false;
    play = play && clip.Scene().dialect.framesOutliveKill;
}

bool DoFrameAnim_Trigger::IsPending() const {
    return onPlayMode && play && tempAct && entry.loops > 0 && spriteAtlas.size() >= 2 && clip.IsShown();
}

void DoFrameAnim_Trigger::Finish() {
    // Needs a filled atlas, which IsPending checks. The last sprite is set first, because autoKill
    // in StopAnimation may put startSprite back over it.
    clip.Img().sprite = spriteAtlas.back();
    StopAnimation();
}

// Spares: nothing in the game calls these.
ClipAnimationInfo DoFrameAnim_Trigger::GetClipAnimation() const {
    anim::Frames written = entry;
    written.sprites.clear();
    for (const SpritePtr& sprite : spriteAtlas)
        if (sprite)
            written.sprites.push_back(sprite->name);
    return {written};
}

} // namespace vistrel::scenes
