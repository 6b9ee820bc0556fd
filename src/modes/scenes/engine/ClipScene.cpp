#include "modes/scenes/engine/ClipScene.h"

#include "core/base/Search.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/ScrollView.h"
#include "modes/scenes/animations/BaseAnimation_Trigger.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/DecodePage.h"
#include "shell/ads/AdManager.h"
#include "shell/hub/MessageManager.h"

namespace vistrel::scenes {

namespace {

// All that walks the tree calls itself at each step down.
constexpr int mostParents = 50;

int DepthBelow(const Node& top, const Node& node) {
    int depth = 0;
    for (const Node* above = &node; above && above != &top && depth <= mostParents; above = above->Parent())
        ++depth;
    return depth;
}

// By their own flags, so that a scene can still be brought to an end while its window is being hidden.
void CollectShown(const Node& parent, std::vector<ZuTrigger*>& clips) {
    for (const auto& child : parent.Children()) {
        if (!child->IsActiveSelf())
            continue;
        if (ZuTrigger* clip = child->Get<ZuTrigger>())
            clips.push_back(clip);
        CollectShown(*child, clips);
    }
}

} // namespace

SceneArt::SceneArt(std::span<const SpritePtr> list, std::shared_ptr<const Bundle> bundle) : bundle(std::move(bundle)) {
    for (const SpritePtr& sprite : list)
        sprites.try_emplace(sprite->name, sprite);
}

SpritePtr SceneArt::FindSprite(const std::string& name) const {
    const auto found = sprites.find(name);
    return found == sprites.end() ? nullptr : found->second;
}

void ForActiveClips(const Node& root, const std::function<void(ZuTrigger&)>& call) {
    std::vector<ZuTrigger*> clips;
    CollectShown(root, clips);
    for (ZuTrigger* clip : clips)
        call(*clip);
}

void ClipScene::Clear() {
    decodePages.clear();
    triggers.clear();
    triggersByID.clear();
    lifted.clear();
    tutorialMask = nullptr;
    scrollInfo.reset();
    scrollTween.Kill();
    for (const RoutineHandle& vibration : std::exchange(vibrations, {}))
        vibration.Stop();
    savePath.clear();
    saveDue = saveWhenAtRest = hasReportedOverrun = false;
    mayAskForVideo = true;
    budget = {};
    art = {};
    while (GetNode().ChildCount() > 0)
        GetNode().Children().back()->DestroyNow();
}

void ClipScene::Build(const SceneLevel& level, SceneArt newArt, const DecodePagesData& saved) {
    Clear();
    art = std::move(newArt);
    multiPage = level.layout != SceneLevel::Layout::SinglePage;
    SetUpScrolling(level, saved);
    for (const ScenePage& page : level.pages)
        BuildPage(page, saved);

    std::vector<DecodePage*> byID = decodePages;
    std::ranges::stable_sort(byID, std::greater(), [](const DecodePage* page) { return page->Info().id; });
    for (const DecodePage* page : byID)
        page->GetNode().MoveToBack();
}

void ClipScene::SetUpScrolling(const SceneLevel& level, const DecodePagesData& saved) {
    scroll = GetNode().Get<ScrollView>();
    if (!scroll)
        return;
    if (level.layout != SceneLevel::Layout::ScrolledPages) {
        scroll->SetEnabled(false);
        GetNode().SetSize(Screen::designSize);
        return;
    }
    scrollInfo = level.scrollInfo;
    const DecodeScrollData start =
        saved.scrollData.value_or(DecodeScrollData{scrollInfo->currentPos, scrollInfo->active});
    scroll->SetEnabled(start.active);
    GetNode().SetSize(scrollInfo->size);
    const Vec2 position = start.curPos.value_or(scrollInfo->currentPos);
    scroll->SetNormalizedPosition({Clamp01(position.x), Clamp01(position.y)});
}

void ClipScene::BuildPage(const ScenePage& record, const DecodePagesData& saved) {
    PageInfo info = record.pageInfo;
    if (const DecodePageData* data = FindRow(saved.pageDatas, &DecodePageData::id, info.id))
        info = {data->id, data->pos, data->scale, data->alpha, data->isActive};
    DecodePage& page = *decodePages.emplace_back(&DecodePage::Create(GetNode(), info));
    page.MainImage().sprite = art.FindSprite(record.mainName);
    page.MainImage().GetNode().SetSize(record.mainSize);
    page.MainImage().takesTaps = true; // the scene is scrolled by what is no clip

    for (const ClipInfo& clip : record.clipInfos) {
        const int id = clip.triggerInfo ? clip.triggerInfo->id : 0;
        if (Node* parent = ParentOf(clip, page))
            BuildClip(clip, *parent, id > 0 ? FindRow(saved.clipDatas, &DecodeClipData::zuID, id) : nullptr);
        else
            Log::Warning("the clip \"", clip.clipName, "\" is in layer ", clip.layer, ", which no page has");
    }
}

// Null when the record names neither a clip nor a layer that is there.
Node* ClipScene::ParentOf(const ClipInfo& record, const DecodePage& page) const {
    const ZuTrigger* clip = GetTriggerScriptByID(record.parentID);
    return clip && DepthBelow(GetNode(), clip->GetNode()) <= mostParents ? &clip->GetNode()
                                                                         : page.GetLayerTsf(record.layer);
}

void ClipScene::BuildClip(const ClipInfo& record, Node& parent, const DecodeClipData* saved) {
    Node& node = parent.AddChild(record.objName.empty() ? record.clipName : record.objName);
    node.SetActive(saved ? saved->active : record.enable);
    node.SetSize(record.size);
    node.SetPivot(record.pivot);

    ClipImage& image = node.Add<ClipImage>();
    image.sprite = art.FindSprite(record.clipName);
    image.cullsOffScreen = dialect.cullsOffScreen;
    const int raycast = saved ? saved->imgRaycast : DecodeClipData::NoImage;
    image.takesTaps = raycast == DecodeClipData::TakesTaps || (raycast != DecodeClipData::TakesNoTaps && record.rayTar);

    ZuTrigger& clip = node.Add<ZuTrigger>(*this, image);
    clip.clipName = record.clipName;
    clip.home = node.Parent();
    clip.SetPose(saved ? ClipPose{saved->pos, saved->rot, saved->scale, saved->color}
                       : ClipPose{record.position, record.startRotate, record.startScale, record.startColor});
    if (record.triggerInfo)
        clip.Load(*record.triggerInfo, saved);
    host.ClipLoaded(clip);
    for (const ClipAnimationInfo& animation : record.clipAnimations)
        AddClipAnimation(clip, animation, saved);

    triggers.push_back(&clip);
    if (clip.Id() > 0)
        triggersByID.try_emplace(clip.Id(), &clip);
}

ZuTrigger* ClipScene::GetTriggerScriptByID(int id) const {
    const auto found = triggersByID.find(id);
    return found == triggersByID.end() ? nullptr : found->second;
}

ZuTrigger* ClipScene::UiHitted(Vec2 screenPixel) {
    for (const Node* hit : Input::I().RayCast(screenPixel))
        if (ZuTrigger* clip = hit->Get<ZuTrigger>())
            return clip;
    return nullptr;
}

void ClipScene::ListenToHost() {
    isListening = true;
    MessageManager::I().RegisterNativeKeyAction(this, [this](const std::string& key) { NativeKeyDown(key); });
    AdManager::I().decodeAdVideoCallBack = WhileAlive(this, [this](int id) { IncentiveVideoCall(id); });
}

void ClipScene::ForListeners(const std::function<void(ZuTrigger&)>& call) const {
    if (!dialect.callsHiddenClips)
        return ForActiveClips(GetNode(), call);
    for (ZuTrigger* clip : triggers)
        call(*clip);
}

void ClipScene::NativeKeyDown(const std::string& key) const {
    if (!StandsStill())
        ForListeners([&](ZuTrigger& clip) { clip.CheckAction_KeyKey(key); });
}

void ClipScene::IncentiveVideoCall(int triggerId) const {
    ForListeners([triggerId](ZuTrigger& clip) { clip.CheckAction_IncentiveVideo(triggerId); });
}

void ClipScene::Reset() const {
    ForActiveClips(GetNode(), &ZuTrigger::CheckAction_Reset);
}

void ClipScene::Update() {
    // A keyboard's plus and minus stand for the volume keys.
    for (const char typed : Input::I().TypedText())
        if (isListening && (typed == '+' || typed == '-'))
            NativeKeyDown({typed, typed});
}

int ClipScene::CountCornersVisibleFrom(const Node& node) const {
    const auto [min, max] = node.LocalRect();
    int count = 0;
    for (const Vec2 corner : {min, Vec2{min.x, max.y}, max, Vec2{max.x, min.y}}) {
        const Vec2 world = node.ToWorld(corner);
        count += contentRect.Contains(world) && world.x < contentRect.max.x && world.y < contentRect.max.y;
    }
    return count;
}

} // namespace vistrel::scenes
