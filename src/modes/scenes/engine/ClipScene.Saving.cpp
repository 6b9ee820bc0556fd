#include "modes/scenes/engine/ClipScene.h"
#include "engine/ui/ScrollView.h"
#include "modes/scenes/animations/BaseAnimation_Trigger.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/DecodePage.h"

namespace vistrel::scenes {
namespace {

// The end of one animation may start the next, and a script may do that for ever.
constexpr int mostRoundsOfFinishing = 64;

// A clip that has been given another parent is built under its own again.
ClipPose PoseAtHome(const ZuTrigger& clip) {
    ClipPose pose = clip.Pose();
    const Node& node = clip.GetNode();
    const Node* home = clip.home.Get();
    if (!home || home == node.Parent() || home->World().Determinant() == 0)
        return pose;
    const Affine& from = node.Parent()->World();
    pose.position = home->ToLocal(node.WorldPosition()) - home->LocalRect().Center();
    pose.rotation.z = WrapDegrees(node.WorldRotation() - home->WorldRotation());
    pose.scale.x *= from.xAxis.Length() / home->World().xAxis.Length();
    pose.scale.y *= from.yAxis.Length() / home->World().yAxis.Length();
    return pose;
}

DecodeClipData CaptureClip(const ZuTrigger& clip) {
    ClipPose pose = PoseAtHome(clip);
    std::vector<AnimationInfo> animInfos;
    for (const BaseAnimation_Trigger* animation : AnimationsOf(clip.GetNode())) {
        animInfos.push_back({animation->animID, animation->autoPlay && animation->OnPlayMode()});
        if (animation->autoPlay)
            animation->PutStartInto(pose);
    }
    return {.zuID = clip.Id(),
            .logicID = clip.curentLogicID,
            .stateValue = clip.stateValue,
            .active = clip.IsShown(),
            .imgRaycast = clip.Img().takesTaps ? DecodeClipData::TakesTaps : DecodeClipData::TakesNoTaps,
            .color = pose.color,
            .pos = pose.position,
            .rot = pose.rotation,
            .scale = pose.scale,
            .animInfos = std::move(animInfos)};
}

} // namespace

bool ClipScene::IsAtRest() const {
    const auto isChanging = [](const DecodePage* page) { return page->Changing().IsActive(); };
    const auto isMoving = [](const ZuTrigger* clip) {
        return clip->IsCarrying() ||
               std::ranges::any_of(AnimationsOf(clip->GetNode()), &BaseAnimation_Trigger::IsPending);
    };
    return !scrollTween.IsActive() && std::ranges::none_of(decodePages, isChanging) &&
           std::ranges::none_of(triggers, isMoving);
}

void ClipScene::FinishPending() {
    for (int round = 0; round < mostRoundsOfFinishing && !IsAtRest(); ++round) {
        scrollTween.Complete();
        for (const DecodePage* page : decodePages)
            page->Changing().Complete();
        for (const ZuTrigger* clip : triggers)
            for (BaseAnimation_Trigger* animation : AnimationsOf(clip->GetNode()))
                if (animation->IsPending())
                    animation->Finish();
    }
}

DecodePagesData ClipScene::Capture() const {
    DecodePagesData saved;
    if (scrollInfo && !dialect.savesBareClips)
        saved.scrollData = {scroll->NormalizedPosition(), scroll->IsEnabled()};
    else if (dialect.savesPages)
        saved.scrollData = DecodeScrollData();
    for (const DecodePage* page : decodePages) {
        const PageInfo& info = page->Info();
        saved.pageDatas.push_back({info.id, info.oriPos, info.oriScale, info.oriAlpha, info.isActive});
    }
    // Clips without a script all have the id 0, and cannot be told apart when they are read.
    for (const ZuTrigger* clip : GetNode().GetAll<ZuTrigger>())
        if (dialect.savesBareClips || clip->Id() > 0)
            saved.clipDatas.push_back(CaptureClip(*clip));
    return saved;
}

void ClipScene::BuildFromSave(const SceneLevel& level, SceneArt newArt, std::string path) {
    DecodePagesData saved;
    if (!path.empty()) {
        saved = ReadSavedScene(path, level.layout != SceneLevel::Layout::SinglePage || dialect.savesPages);
        // Repairs used to be saved without their page.
        if (dialect.savesPages && saved.clipDatas.empty())
            saved = ReadSavedScene(path);
    }
    Build(level, std::move(newArt), saved);
    savePath = std::move(path);
}

void ClipScene::Save() const {
    if (!savePath.empty())
        WriteSavedScene(savePath, Capture(), multiPage || dialect.savesPages);
}

void ClipScene::LateUpdate() {
    if (budget.IsOverrun() && !std::exchange(hasReportedOverrun, true))
        host.ScriptOverran();
    if (!saveWhenAtRest)
        return;
    saveWhenAtRest = !IsAtRest();
    if (std::exchange(saveDue, false) || !saveWhenAtRest)
        Save();
}

void ClipScene::SaveAndClear() {
    ForActiveClips(GetNode(), &ZuTrigger::LetGo);
    FinishPending();
    Save();
    Clear();
}

} // namespace vistrel::scenes
