/*
 * Plays skeleton animations on a child node of the clip, in two variants that both load their data
 * through LoadSkeleton. DoAnim_Trigger lets the skeleton count the loops and waits for its
 * completion event. DoSpineAnim_Trigger has the skeleton play for ever and counts the passes
 * itself. Components on the same clip share one skeleton, so both variants check whether an event
 * concerns them before they run their completion. Begin has to come before any play, since it
 * finds or makes the skeleton.
 */
#include "modes/scenes/animations/SkeletalAnimations.h"

#include "engine/base/Random.h"
#include "engine/io/Bundle.h"
#include "engine/motion/Routine.h"
#include "engine/skeleton/Skeleton.h"
#include "modes/scenes/engine/ClipScene.h"

namespace vistrel::scenes {
namespace {

constexpr float blendSeconds = 0.1f;

// From the level's bundle, or while it is being authored, from the resources.
SkeletonDataPtr LoadSkeleton(const SceneArt& art, const anim::Skeletal& entry, std::string_view suffix) {
    // Without a bundle the path is built from the entry, so configNum "a" and animationRes "b"
    // give "a/b".
    if (!art.bundle)
        return SkeletonData::Load(Concat(entry.configNum, "/", entry.animationRes));
    const Bundle::Entry* text = art.bundle->Find(Concat(entry.animationRes, suffix));
    // A bundle has to hold both the description and the picture; if either is missing the result
    // is null, and the callers go on without data.
    const SpritePtr picture = art.FindSprite(entry.animationRes + "_tex");
    return text && picture ? SkeletonData::Parse(text->bytes, picture->texture) : nullptr;
}

} // namespace

void DoAnim_Trigger::Begin(const DecodeClipData*) {
    // The first animation of the clip makes the child and subscribes to its completions; later
    // ones find the child and just borrow its skeleton. If the data is missing no child is made,
    // and Show then does nothing.
    if (const Node* child = GetNode().Find("Armature")) {
        mechaArmatureComp = child->Get<Skeleton>();
    } else if (SkeletonDataPtr data = LoadSkeleton(clip.Scene().Art(), entry, "_ske")) {
        Node& node = GetNode().AddChild("Armature");
        node.SetSize(GetNode().Size());
        node.SetLocalPosition({});
        mechaArmatureComp = node.Add<Skeleton>();
        mechaArmatureComp->SetData(std::move(data));
        mechaArmatureComp->onComplete.Add(this, [this](const std::string&) { OnAnimationEventHandler(); });
        hearsCompletion = true;
    }
    if (autoPlay)
        PlayAnimation({});
}

void DoAnim_Trigger::PlayAnimation(Action onComplete) {
    // Tests and sets the flag in one step, so a play during a play leaves the running one and its
    // completion untouched.
    if (std::exchange(onPlayMode, true))
        return;
    Show(entry.loops, false);
    thisAct = std::move(onComplete);
}

// Unlike PlayAnimation this neither looks at onPlayMode nor sets it, and thisAct stays as it was.
void DoAnim_Trigger::PlayNamed(const std::string&, int loop) {
    Show(loop, insetFlip);
}

void DoAnim_Trigger::Show(int times, bool onlyMirrors) {
    if (!mechaArmatureComp)
        return;
    mechaArmatureComp->flipX = flipX;
    mechaArmatureComp->flipY = flipY;
    if (onlyMirrors)
        return;
    // A positive stopByTime takes the place of playing altogether, so the loop count has no effect
    // then.
    if (stopByTime > 0)
        mechaArmatureComp->StopAt(entry.animationName, stopByTime);
    else
        mechaArmatureComp->Play(entry.animationName, {.times = times, .blendSeconds = blendSeconds});
}

void DoAnim_Trigger::OnAnimationEventHandler() {
    // The shared skeleton may have finished another component's animation, which must not end this
    // one.
    if (mechaArmatureComp->Current() != entry.animationName)
        return;
    if (entry.autoKill)
        StopAnimation();
    // Cleared before the completion runs, so that the completion can play this animation again.
    onPlayMode = false;
    Invoke(thisAct);
}

void DoAnim_Trigger::StopAnimation() {
    onPlayMode = false;
    if (mechaArmatureComp)
        mechaArmatureComp->StopAtProgress(entry.animationName, 0);
}

bool DoAnim_Trigger::IsPending() const {
    // A component that merely borrows the skeleton hears no completion, so it is not pending even
    // while its animation runs.
    return onPlayMode && thisAct && hearsCompletion && mechaArmatureComp && mechaArmatureComp->IsRunning() &&
           mechaArmatureComp->IsGoingToEnd() && mechaArmatureComp->Current() == entry.animationName;
}

void DoAnim_Trigger::Finish() {
    if (!IsPending())
        return;
    // Jumps to the end pose and then takes the same way as a natural completion, so autoKill still
    // brings the skeleton back to progress 0.
    mechaArmatureComp->StopAtProgress(entry.animationName, 1);
    OnAnimationEventHandler();
}

void DoSpineAnim_Trigger::Begin(const DecodeClipData*) {
    SkeletonDataPtr data = LoadSkeleton(clip.Scene().Art(), entry, "_SkeletonData");
    // Missing data is logged but does not stop the set-up: the child and its skeleton component
    // are made all the same.
    if (!data)
        Log::Error("the skeleton \"", entry.animationRes, "_SkeletonData\" is missing or broken");
    Node* child = GetNode().Find("Anim");
    Node& node = child ? *child : GetNode().AddChild("Anim");
    m_AnimComp = node.GetOrAdd<Skeleton>();
    // Another animation of the clip may have started it.
    if (!child || !m_AnimComp->IsPlaying()) {
        m_AnimComp->SetData(std::move(data));
        m_AnimComp->StopAt(entry.animationName, 0);
    }
    // These are written even when the skeleton is shared, so the component that begins last
    // decides them until a play sets scale and flips again.
    m_AnimComp->timeScale = entry.animScale;
    m_AnimComp->color = entry.animColor;
    m_AnimComp->flipX = entry.flipX;
    m_AnimComp->flipY = entry.flipY;
    m_AnimComp->onPass.Add(this, [this](const std::string&) { OnAnimationComplete(); });
    node.SetSize(m_AnimComp->LocalRect().Size());
    node.SetLocalPosition(entry.animAnchoredPos);
    if (autoPlay && GetNode().IsActive())
        StartRoutine(DelayStartAnim());
}

Routine DoSpineAnim_Trigger::DelayStartAnim() {
    // The bounds may stand in either order: 2 and 0.5 give a wait between 0.5 and 2 seconds. Equal
    // bounds start at once.
    if (const auto [least, most] = std::minmax(entry.startRangeMin, entry.startRangeMax); least != most)
        co_await Seconds{Random::I().Range(least, most)};
    PlayAnimation({});
}

void DoSpineAnim_Trigger::PlayAnimation(Action onComplete) {
    if (!GetNode().IsActive())
        return;
    PlayNamed(entry.animationName, entry.loops);
    // Stored after PlayNamed, which does not call the old completion; a restart therefore drops
    // that one without running it. On an inactive node the new completion is dropped too.
    thisAct = std::move(onComplete);
}

void DoSpineAnim_Trigger::PlayNamed(const std::string& name, int loop) {
    // Takes ownsTrack from every component of this kind on the node, this one included, so that at
    // most one of them counts the passes that follow.
    for (BaseAnimation_Trigger* animation : AnimationsOf(GetNode()))
        if (auto* sharer = dynamic_cast<DoSpineAnim_Trigger*>(animation))
            sharer->StopAnimation();
    if (!m_AnimComp)
        return;
    m_AnimComp->flipX = entry.flipX;
    m_AnimComp->flipY = entry.flipY;
    m_AnimComp->timeScale = entry.animScale;
    m_AnimComp->Reset();
    ownsTrack = m_AnimComp->Play(name, Skeleton::forEver);
    m_CompletedAnimCount = 0;
    m_TargetAnimCount = loop;
}

void DoSpineAnim_Trigger::OnAnimationComplete() {
    // Passes count just for the owner of the track. With a target of 3 the first two passes only
    // raise the count, and the third completes.
    if (ownsTrack && ++m_CompletedAnimCount >= m_TargetAnimCount && m_TargetAnimCount != Forever)
        Complete();
}

void DoSpineAnim_Trigger::Complete() {
    // Gives up the track before the completion runs, so a play started from there is not counted
    // or stopped by this one.
    StopAnimation();
    if (entry.autoKill)
        m_AnimComp->Reset();
    else
        m_AnimComp->StopAtProgress(std::string(m_AnimComp->Current()), 1);
    Invoke(thisAct);
}

void DoSpineAnim_Trigger::StopAnimation() {
    onPlayMode = ownsTrack = false;
    if (m_AnimComp)
        m_AnimComp->Stop();
}

bool DoSpineAnim_Trigger::IsPending() const {
    return ownsTrack && thisAct && m_TargetAnimCount != Forever && m_AnimComp && m_AnimComp->IsRunning();
}

void DoSpineAnim_Trigger::Finish() {
    if (IsPending())
        Complete();
}

// Spares: nothing in the game calls these.
ClipAnimationInfo DoSpineAnim_Trigger::GetClipAnimation() const {
    // Position, scale and colour come from the live skeleton; the rest, flips included, stays as
    // in the entry.
    anim::Spine now = entry;
    if (m_AnimComp) {
        now.animAnchoredPos = m_AnimComp->GetNode().LocalPosition();
        now.animScale = m_AnimComp->timeScale;
        now.animColor = m_AnimComp->color;
    }
    return {now};
}

} // namespace vistrel::scenes
