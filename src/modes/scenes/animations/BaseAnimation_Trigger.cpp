/*
 * Turns a clip's animation entries into components on the clip's node, and finds them there again.
 * AddClipAnimation picks the component type by the kind of the entry, adds it and then calls
 * Begin, which may start it at once. AnimationsOf searches the node's components, so no second
 * list has to be kept in step with them.
 */
#include "modes/scenes/animations/BaseAnimation_Trigger.h"

#include "core/base/Search.h"
#include "modes/scenes/animations/DoFrameAnim_Trigger.h"
#include "modes/scenes/animations/SkeletalAnimations.h"
#include "modes/scenes/animations/TweenAnimations.h"
#include "modes/scenes/format/SavedScene.h"

namespace vistrel::scenes {
namespace {

// The component for each kind of entry.
struct Adder {
    BaseAnimation_Trigger* operator()(const anim::Move& entry) const { return Add<DoMove_Trigger>(entry); }
    BaseAnimation_Trigger* operator()(const anim::Rotate& entry) const { return Add<DoRotate_Trigger>(entry); }
    BaseAnimation_Trigger* operator()(const anim::Scale& entry) const { return Add<DoScale_Trigger>(entry); }
    BaseAnimation_Trigger* operator()(const anim::Tint& entry) const { return Add<DOColor_Trigger>(entry); }
    BaseAnimation_Trigger* operator()(const anim::Frames& entry) const { return Add<DoFrameAnim_Trigger>(entry); }
    BaseAnimation_Trigger* operator()(const anim::Path& entry) const { return Add<DoPath_Trigger>(entry); }
    BaseAnimation_Trigger* operator()(const anim::Armature& entry) const { return Add<DoAnim_Trigger>(entry); }
    BaseAnimation_Trigger* operator()(const anim::Spine& entry) const { return Add<DoSpineAnim_Trigger>(entry); }
    BaseAnimation_Trigger* operator()(const UnknownKind&) const { return nullptr; }

    template <class T> BaseAnimation_Trigger* Add(const auto& entry) const {
        return &clip.GetNode().Add<T>(clip, entry);
    }

    ZuTrigger& clip;
};

} // namespace

void BaseAnimation_Trigger::Begin(const DecodeClipData* saved) {
    // Without saved data, or without a row for this animID, autoPlay keeps the value of the entry.
    // A row wins over the entry: true in the entry and false in the row leaves the animation
    // standing.
    if (const AnimationInfo* info = saved ? FindRow(saved->animInfos, &AnimationInfo::animID, animID) : nullptr)
        autoPlay = info->autoPlay;
    if (autoPlay)
        PlayAnimation({});
}

BaseAnimation_Trigger* AddClipAnimation(ZuTrigger& clip, const ClipAnimationInfo& info, const DecodeClipData* saved) {
    // Begin has to wait until the component is on its node: overrides look for children there and
    // add them, and a virtual call from the base constructor would not reach them.
    BaseAnimation_Trigger* animation = std::visit(Adder{clip}, info.entry);
    if (animation)
        animation->Begin(saved);
    return animation;
}

std::vector<BaseAnimation_Trigger*> AnimationsOf(const Node& clip) {
    std::vector<BaseAnimation_Trigger*> animations;
    for (const auto& component : clip.Components())
        if (auto* animation = dynamic_cast<BaseAnimation_Trigger*>(component.get()))
            animations.push_back(animation);
    return animations;
}

} // namespace vistrel::scenes
