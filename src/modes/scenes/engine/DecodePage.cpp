#include "modes/scenes/engine/DecodePage.h"

#include "engine/scene/Templates.h"
#include "engine/ui/CanvasGroup.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ClipScene.h"

namespace vistrel::scenes {
namespace {

template <class T, class Set> Tween FromTo(Node& owner, T from, T to, float seconds, Set set) {
    set(from);
    return tween::To(owner, [from] { return from; }, set, to, seconds);
}

} // namespace

DecodePage& DecodePage::Create(Node& parent, const PageInfo& info) {
    Node& node = Templates::I().Instantiate("UIPrefab/DecodePage", parent);
    DecodePage& page = node.Add<DecodePage>();
    page.img_mainImg = &node.Field("img_mainImg")->Add<ClipImage>();
    page.layers = node.Field("layers");
    page.canvasGroup = &node.GetOrAdd<CanvasGroup>();

    page.pageInfo = info;
    node.SetPosition(info.oriPos);
    node.SetScale(info.oriScale);
    page.canvasGroup->alpha = info.oriAlpha;
    page.Active(info.isActive);
    return page;
}

Node* DecodePage::GetLayerTsf(int layer) const {
    return layer >= 0 && layer < layers->ChildCount() ? &layers->ChildAt(layer) : nullptr;
}

void DecodePage::Active(bool active) {
    canvasGroup->blocksTaps = canvasGroup->interactable = active;
}

void DecodePage::Change(std::span<const RoomAniInfo> steps, bool isEntered) {
    change.Kill();
    change = tween::Sequence(this);
    float delay = 0;
    float longest = 0;
    for (const RoomAniInfo& step : steps) {
        change.Insert(delay, Play(step).SetEase(step.aniEase));
        if (step.aniType == RoomAniType::idle)
            delay += std::max(step.duration, 0.f);
        longest = std::max(longest, step.duration);
    }
    pageInfo.isActive = isEntered;
    change.Insert(longest + delay, tween::Delay(this, 0, {})).OnComplete([this, isEntered] {
        Active(isEntered);
        ForActiveClips(GetNode(), isEntered ? &ZuTrigger::CheckAction_BackRoom : &ZuTrigger::CheckAction_LeaveRoom);
    });
}

// Empty for a pause, and for a step that lacks its values.
Tween DecodePage::Play(const RoomAniInfo& step) {
    Node& node = GetNode();
    const std::vector<float>& v = step.values;
    if (step.aniType == RoomAniType::move && v.size() >= 4)
        return FromTo(node, Vec2{v[0], v[1]}, pageInfo.oriPos = {v[2], v[3]}, step.duration,
                      [&node](Vec2 position) { node.SetPosition(position); });
    if (step.aniType == RoomAniType::scale && v.size() >= 2)
        return FromTo(node, v[0], pageInfo.oriScale = v[1], step.duration,
                      [&node](float scale) { node.SetScale(scale); });
    if (step.aniType == RoomAniType::alpha && v.size() >= 2)
        return FromTo(node, v[0], pageInfo.oriAlpha = v[1], step.duration,
                      [this](float alpha) { canvasGroup->alpha = alpha; });
    return {};
}

} // namespace vistrel::scenes
