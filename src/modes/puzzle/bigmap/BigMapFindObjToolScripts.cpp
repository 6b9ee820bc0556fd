#include "modes/puzzle/bigmap/BigMapFindObjToolScripts.h"

#include "core/base/Debuger.h"
#include "engine/data/Files.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "modes/puzzle/bigmap/BigMapProgress.h"
#include "modes/puzzle/bigmap/BigMapScenery.h"
#include "modes/scenes/engine/DecodePage.h"
#include "shell/windows/widgets/OperateHandle.h"

#include <filesystem>
#include <set>

namespace vistrel {
namespace {

using scenes::DraftClip;

constexpr int areaCount = BigMapProgress::areaCount;
constexpr int frontLayer = 9;
constexpr float wholeMapScale = 0.17f;

// Maps may have both kinds of skeleton.
constexpr scenes::Dialect dialect{.unknownAnimations = {}};

DraftClip EmptyGroup(std::string name) {
    return {{.objName = std::move(name),
             .rayTar = false,
             .layer = frontLayer,
             .startColor = Color::Clear(),
             .triggerInfo = scenes::TriggerInfo{}}};
}

// Moves the chosen clips out of the tree, in scene order. One that lies within another comes out by itself.
void TakeOut(std::vector<DraftClip>& clips, const std::set<const DraftClip*>& chosen, std::vector<DraftClip>& taken) {
    std::vector<DraftClip> kept;
    for (DraftClip& clip : clips) {
        const size_t place = taken.size();
        TakeOut(clip.children, chosen, taken);
        if (chosen.contains(&clip))
            taken.insert(taken.begin() + place, std::move(clip));
        else
            kept.push_back(std::move(clip));
    }
    clips = std::move(kept);
}

// The last count is of the goals that belong to no area.
std::array<int, areaCount + 1> CountByArea(const std::vector<const scenes::ClipInfo*>& goals) {
    std::array<int, areaCount + 1> counts{};
    for (const scenes::ClipInfo* goal : goals)
        ++counts[std::min<unsigned>(goal->triggerInfo->goalItemLevel, areaCount)];
    return counts;
}

void CheckGoal(const std::string& name, const std::vector<const scenes::ClipInfo*>& copies) {
    const auto counts = CountByArea(copies);
    const std::string total = Format("{0} : 总共 {1} 个", name, copies.size());
    Debuger::Log(
        copies.size() == BigMapFindObjToolScripts::copiesOfAGoal ? total : Concat("<color=#FF7300>", total, "</color>"),
        Format("，Lv0:{0} ，Lv1:{1} ，Lv2:{2} ，Lv3:{3} ", counts[0], counts[1], counts[2], counts[3]));
    if (Trim(name).empty()) {
        std::string objects;
        for (const scenes::ClipInfo* copy : copies)
            objects += copy->objName + ",";
        Debuger::LogError("脚本id:", objects, " 未添加图片，或者设置错误");
    }
    if (counts.back() > 0)
        Debuger::LogError(Format("{0} : 有 {1} 个目标物设置错误", name, counts.back()));
}

} // namespace

void BigMapFindObjToolScripts::Wake() {
    AuthoringTool::Wake();
    AddCommand("load", [this] { LocalLoad(); });
    AddCommand("save", [this] { LocalSave(); });
    AddCommand("clear", [this] { Clear(); });
    AddCommand("GetTarObj", [this] { GetTarObj(); });
    AddEdit("SpawnTrigger", scenes::SpawnTrigger);
    AddEdit("AllocateID", scenes::AllocateID);
    AddEdit("RestartAllocateID", scenes::RestarAllocateID);
    AddEdit("ClearID", scenes::ClearID);
    AddCommand("CheckTriggerID", [this] { scenes::CheckTriggerID(draft); });
    AddCommand("CheckTarItem", [this] { CheckTarItem(); });
    AddCommand("preview", [this] { BuildStage(!IsPlaying()); });
    SetInit();
}

// The stage

void BigMapFindObjToolScripts::SetInit() const {
    Node& stage = Stage().GetNode();
    OperateHandle& operateHandle = stage.Add<OperateHandle>();
    operateHandle.SetTargetRect(stage);
    operateHandle.SetInfo(wholeMapScale, 1, operateHandle.zoomSpeed);
    stage.SetScale(wholeMapScale);
}

// The view stays where it is when the stage is built again.
scenes::SceneLevel BigMapFindObjToolScripts::Frame() const {
    return {.layout = scenes::SceneLevel::Layout::ScrolledPages,
            .scrollInfo = {.size = draft.empty() ? Vec2{} : draft.front().head.mainSize,
                           .currentPos = Stage().GetNode().Get<ScrollView>()->NormalizedPosition(),
                           .active = true}};
}

void BigMapFindObjToolScripts::OnStageBuilt() {
    if (const MosaicPtr mosaic = ReadScenery(scenery, Stage().Art()))
        AddScenery(Stage(), mosaic);
    SetLevelImg();
}

void BigMapFindObjToolScripts::SetLevelImg() const {
    for (int area = 0; area < areaCount && !draft.empty(); ++area) {
        const Vec2 size = draft.front().head.mainSize / 2;
        Node& outline = Stage().Pages().front()->GetNode().AddChild(Concat("Level", area + 1));
        outline.SetSize(size);
        outline.SetPosition(size * Vec2{area % 2 - 0.5f, area / 2 - 0.5f});
        outline.Add<Image>().SetSprite("ui/outline");
    }
}

void BigMapFindObjToolScripts::Clear() {
    draft.clear();
    BuildStage(false);
}

// Files

std::string BigMapFindObjToolScripts::FolderOf(const std::string& name) const {
    AuthoringTool::GetPath(name); // refuses a name that leads elsewhere
    return Concat(Folders::I().data, "/Modules/BigMap/Res/BigMap_", name);
}

std::string BigMapFindObjToolScripts::GetPath(const std::string& name) const {
    return FolderOf(name) + "/_Config.json";
}

std::string BigMapFindObjToolScripts::GetTarPath(const std::string& name) const {
    return FolderOf(name) + "/Collection/";
}

std::vector<std::string> BigMapFindObjToolScripts::GetCollectionPaths(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code missing;
    for (const auto& file : std::filesystem::directory_iterator(folder, missing))
        if (ToLower(file.path().extension().string()) == ".png")
            names.push_back(file.path().stem());
    return names;
}

void BigMapFindObjToolScripts::LocalLoad() {
    const std::string path = GetPath(ConfigName());
    const Json root = files::Read(path).value_or("").empty() ? Json() : ReadFile(ConfigName());
    if (root.IsNull())
        return Debuger::LogError("该路径下的配置文件为空:", path);
    scenes::Draft loaded{scenes::DraftPage::Read(root, dialect)};
    scenery = root[sceneryKey];
    Replace(std::move(loaded), ConfigName());
    for (const scenes::ZuTrigger* clip : Stage().Triggers())
        if (!clip->clipName.empty() && !Stage().Art().FindSprite(clip->clipName))
            Debuger::Log(clip->clipName, "缺失图片");
    Debuger::Log("加载完成");
}

void BigMapFindObjToolScripts::LocalSave() {
    if (draft.empty())
        return Debuger::Log("root为空");
    Json root = draft.front().Write();
    WriteFile(ConfigName(), scenery.IsNull() ? root : root.Set(sceneryKey, scenery));
    Debuger::Log("保存", ConfigName(), "成功");
}

// Goals

void BigMapFindObjToolScripts::GetTarObj() {
    if (draft.empty())
        return;
    BuildStage(false);
    const std::vector<std::string> collection = GetCollectionPaths(GetTarPath(ConfigName()));
    const Affine toPage = Stage().Pages().front()->GetNode().World().Inverse();
    std::set<const DraftClip*> chosen;
    for (size_t index = 0; DraftClip * clip : scenes::ClipsOf(draft)) {
        const Node& node = Stage().Triggers().at(index++)->GetNode();
        if (!node.IsActive() || std::ranges::count(collection, clip->info.clipName) == 0)
            continue;
        Debuger::LogError(clip->info.clipName);
        chosen.insert(clip);
        // It stays where it is, under a group that lies at the page's origin.
        const Affine parent = toPage * node.Parent()->World();
        clip->info.position = toPage.Point(node.WorldPosition());
        clip->info.startRotate.z = node.WorldRotation();
        clip->info.startScale.x *= parent.xAxis.Length();
        clip->info.startScale.y *= parent.yAxis.Length();
    }

    std::vector<DraftClip> taken;
    TakeOut(draft.front().clips, chosen, taken);
    std::vector<DraftClip> groups;
    for (DraftClip& clip : taken) {
        const auto pictureOf = [](const DraftClip& group) { return group.children.front().info.clipName; };
        auto group = std::ranges::find(groups, clip.info.clipName, pictureOf);
        if (group == groups.end())
            group = groups.insert(group, EmptyGroup(Format("Tar_{0}", groups.size())));
        clip.info.objName = Format("{0}_{1}", clip.info.clipName, group->children.size());
        group->children.push_back(std::move(clip));
    }
    for (DraftClip& group : groups) {
        std::vector<DraftClip>& copies = group.children;
        while (copies.size() < copiesOfAGoal) {
            DraftClip copy = copies.front();
            copy.info.objName = Format("{0}_{1}", copy.info.objName, copies.size());
            if (copy.info.triggerInfo)
                copy.info.triggerInfo->id = 0;
            copies.push_back(std::move(copy));
        }
        copies.resize(copiesOfAGoal);
    }
    draft.front().clips.emplace_back(EmptyGroup("TarRoot")).children = std::move(groups);
    BuildStage(false);
}

void BigMapFindObjToolScripts::CheckTarItem() {
    std::vector<const scenes::ClipInfo*> goals;
    std::map<std::string, std::vector<const scenes::ClipInfo*>> byPicture;
    std::string hiddenIds;
    for (const DraftClip* clip : scenes::ClipsOf(draft)) {
        const scenes::ClipInfo& info = clip->info;
        if (!info.triggerInfo || !info.triggerInfo->goalItem)
            continue;
        goals.push_back(&info);
        byPicture[info.clipName].push_back(&info);
        if (!info.enable)
            hiddenIds += Concat(info.triggerInfo->id, ",");
    }
    for (const auto& [name, copies] : byPicture)
        CheckGoal(name, copies);
    const auto counts = CountByArea(goals);
    Debuger::Log(Format("关卡{0} 所有目标物总共 {1} 个,Lv0:{2},Lv1:{3},Lv2:{4},Lv3:{5}", ConfigName(), goals.size(),
                        counts[0], counts[1], counts[2], counts[3]));
    if (!hiddenIds.empty())
        Debuger::LogError("关卡", ConfigName(), " 有隐藏的目标物:", hiddenIds);
}

} // namespace vistrel
