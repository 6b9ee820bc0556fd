#include "modes/scenes/authoring/Draft.h"

#include "core/base/Debuger.h"

#include <set>

namespace vistrel::scenes {
namespace {

constexpr int layerCount = 10;

void Collect(std::vector<DraftClip>& clips, std::vector<DraftClip*>& all) {
    for (DraftClip& clip : clips) {
        all.push_back(&clip);
        Collect(clip.children, all);
    }
}

void Flatten(const DraftClip& clip, int layer, int parentID, std::vector<DraftClip>& all) {
    DraftClip& flat = all.emplace_back(DraftClip{clip.info, clip.mask});
    flat.info.layer = layer;
    flat.info.parentID = parentID;
    for (const DraftClip& child : clip.children)
        Flatten(child, layer, clip.info.triggerInfo ? clip.info.triggerInfo->id : 0, all);
}

std::vector<DraftClip> Flatten(const std::vector<DraftClip>& clips) {
    std::vector<DraftClip> all;
    for (const DraftClip& clip : clips)
        Flatten(clip, clip.info.layer, 0, all);
    return all;
}

} // namespace

DraftPage DraftPage::Read(const Json& json, const Dialect& dialect) {
    const bool hasInfo = json.Find("pageInfo");
    DraftPage page{ReadLevel(hasInfo ? Json().Push(json) : json, dialect).pages.at(0)};
    const std::vector<ClipInfo> infos = std::exchange(page.head.clipInfos, {});
    for (size_t index = 0; index < infos.size(); ++index) {
        const int parentID = infos[index].parentID;
        page.Add({infos[index], json["clipInfos"].At(index)["Mask"].AsInt() == 1}, [&](const DraftClip& other) {
            return parentID > 0 && other.info.triggerInfo && other.info.triggerInfo->id == parentID;
        });
    }
    return page;
}

void DraftPage::Add(DraftClip clip, const std::function<bool(const DraftClip&)>& isParent) {
    if (clip.info.layer < 0 || clip.info.layer >= layerCount)
        throw FormatError(Concat("\"", clip.info.clipName, "\" is in layer ", clip.info.layer, ", which no page has"));
    for (const ClipAnimationInfo& animation : clip.info.clipAnimations)
        if (std::holds_alternative<UnknownKind>(animation.entry))
            throw FormatError(Concat("\"", clip.info.clipName, "\" has an animation that this tool cannot keep"));
    for (DraftClip* other : InSceneOrder())
        if (isParent(*other))
            return other->children.push_back(std::move(clip));
    const auto layerOf = [](const DraftClip& other) { return other.info.layer; };
    const auto place = std::ranges::upper_bound(clips, clip.info.layer, {}, layerOf);
    clips.insert(place, std::move(clip));
}

std::vector<DraftClip*> DraftPage::InSceneOrder() {
    std::vector<DraftClip*> all;
    Collect(clips, all);
    return all;
}

ScenePage DraftPage::Flattened() const {
    ScenePage page = head;
    for (DraftClip& clip : Flatten(clips))
        page.clipInfos.push_back(std::move(clip.info));
    return page;
}

Json DraftPage::Write(bool needsPicture) const {
    const Json keys = WriteLevel({.layout = SceneLevel::Layout::PageList, .pages = {head}}, dialects::authoring).At(0);
    Json record;
    for (const std::string_view key : {"pageInfo", "mainName", "mainWidth", "mainHeight"})
        if (key != "mainName" || needsPicture || !head.mainName.empty())
            record.Set(key, keys[key]);
    return record.Set("clipInfos", WriteClips(true));
}

Json DraftPage::WriteClips(bool isPagedTool) const {
    Json list = Json::Array{};
    for (DraftClip& clip : Flatten(clips)) {
        ClipInfo& info = clip.info;
        const std::string name = info.objName.empty() ? info.clipName : info.objName;
        if (isPagedTool)
            Debuger::Log(name);
        if (info.clipName.empty())
            Debuger::Log("未发现", name, "的图片");
        if (!info.triggerInfo)
            Debuger::Log("未发现", name, "的ZuTrigger");
        info.objName = name;
        const auto [x, y, z] = info.startRotate;
        info.startRotate = {WrapDegrees(x), WrapDegrees(y), WrapDegrees(z)};

        Json::Members keys = WriteClip(info, dialects::authoring).Entries();
        std::erase_if(keys, [&](const auto& key) { return !isPagedTool && key.first == "objName"; });
        Json record = Json::Object(std::move(keys));
        if (info.clipName.empty())
            record.Set("clipName", nullptr);
        if (!info.triggerInfo)
            record.Set("triggerInfo", nullptr);
        list.Push(isPagedTool ? record.Set("Mask", clip.mask ? 1 : 0) : record);
    }
    return list;
}

std::vector<DraftClip*> ClipsOf(Draft& draft) {
    std::vector<DraftClip*> all;
    for (DraftPage& page : draft)
        Collect(page.clips, all);
    return all;
}

std::vector<TriggerInfo*> TriggersOf(Draft& draft) {
    std::vector<TriggerInfo*> triggers;
    for (DraftClip* clip : ClipsOf(draft))
        if (clip->info.triggerInfo)
            triggers.push_back(&*clip->info.triggerInfo);
    return triggers;
}

void AllocateID(Draft& draft) {
    const std::vector<TriggerInfo*> triggers = TriggersOf(draft);
    int largest = 0;
    for (const TriggerInfo* trigger : triggers)
        largest = std::max(largest, trigger->id);
    for (TriggerInfo* trigger : triggers)
        if (trigger->id == 0 && largest < std::numeric_limits<int>::max())
            trigger->id = ++largest;
}

void RestarAllocateID(Draft& draft) {
    ClearID(draft);
    AllocateID(draft);
}

void ClearID(Draft& draft) {
    for (TriggerInfo* trigger : TriggersOf(draft))
        trigger->id = 0;
}

void SpawnTrigger(Draft& draft) {
    for (DraftClip* clip : ClipsOf(draft))
        if (!clip->info.triggerInfo)
            clip->info.triggerInfo = TriggerInfo{};
    AllocateID(draft);
}

void CheckTriggerID(Draft& draft) {
    Debuger::LogError("Triggers.Count:", TriggersOf(draft).size());
    std::set<int> seen;
    for (const DraftClip* clip : ClipsOf(draft))
        if (const ClipInfo& info = clip->info; info.triggerInfo && !seen.insert(info.triggerInfo->id).second)
            Debuger::LogError("Name:", info.objName.empty() ? info.clipName : info.objName,
                              ",id:", info.triggerInfo->id);
    Debuger::LogError("检测结束");
}

} // namespace vistrel::scenes
