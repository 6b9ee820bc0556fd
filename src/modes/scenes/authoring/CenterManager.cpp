#include "modes/scenes/authoring/CenterManager.h"

#include "core/content/FindObjConfig.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextField.h"

namespace vistrel::scenes {
namespace {

// The file has the keys of a find-objects level's description.
using FinalJson = FindObjConfig;

constexpr size_t rgbTextLength = 7;

template <class Number> Vec3 Triple(const std::vector<Number>& n, Vec3 fallback) {
    return n.size() < 3 ? fallback : Vec3{float(n[0]), float(n[1]), float(n[2])};
}

template <class Number> Color Rgba(const std::vector<Number>& n) {
    return n.size() < 4 ? Color::White() : Color{float(n[0]), float(n[1]), float(n[2]), float(n[3])};
}

std::optional<ClipAnimationInfo> Previewed(const ClipAnimation& record) {
    const anim::Common common{
        .autoPlay = true, .startDelayTime = float(record.startDelayTime), .endDelayTime = float(record.endDelayTime)};
    const anim::Tweened tween{common, float(record.duration), static_cast<Ease>(record.curve),
                              static_cast<LoopType>(record.loopType)};
    std::vector<float> wayPoints;
    for (size_t at = 0; at + 2 < record.wayPoints.size(); at += 3)
        wayPoints.insert(wayPoints.end(), {float(record.wayPoints[at]), float(record.wayPoints[at + 1])});
    const anim::Any kinds[] = {anim::Move{tween, Triple(record.endValue, {})},
                               anim::Rotate{tween, Triple(record.endValue, {})},
                               anim::Scale{tween, Triple(record.endValue, {1, 1, 1})},
                               anim::Tint{tween, Rgba(record.endValue)},
                               anim::Frames{common, float(record.duration), record.framClipsName},
                               anim::Path{tween, record.closePath, wayPoints}};
    if (record.animtionType < 0 || record.animtionType >= std::ssize(kinds))
        return std::nullopt;
    return ClipAnimationInfo{kinds[record.animtionType]};
}

DraftClip ToDraft(const FindObjClipInfo& record, int id) {
    // The id only lets the stage find a parent.
    DraftClip clip{.info = {.clipName = record.clipName,
                            .rayTar = record.canClick,
                            .pivot = {record.piovt_x, record.piovt_y},
                            .layer = record.layer,
                            .size = {record.width, record.height},
                            .position = {record.dx, record.dy},
                            .startRotate = Triple(record.startRotate, {}),
                            .startScale = Triple(record.startScale, {1, 1, 1}),
                            .startColor = Rgba(record.startColor),
                            .triggerInfo = TriggerInfo{.id = id}},
                   .record = ToJson(record)};
    for (const ClipAnimation& animation : record.clipAnimations)
        if (const auto previewed = Previewed(animation))
            clip.info.clipAnimations.push_back(*previewed);
    return clip;
}

void WriteClips(const DraftClip& clip, int layer, const Json& parent, Json& list) {
    const ClipInfo& info = clip.info;
    auto record = FromJson<FindObjClipInfo>(clip.record);
    record.layer = layer;
    record.dx = info.position.x;
    record.dy = info.position.y;
    record.startRotate = {WrapDegrees(info.startRotate.x), WrapDegrees(info.startRotate.y),
                          WrapDegrees(info.startRotate.z)};
    record.startScale = {info.startScale.x, info.startScale.y, info.startScale.z};
    record.startColor = {info.startColor.r, info.startColor.g, info.startColor.b, info.startColor.a};
    if (!info.clipName.empty())
        list.Push(ToJson(record).Set("parent", parent));
    for (const DraftClip& child : clip.children)
        WriteClips(child, layer, info.clipName, list);
}

int WholeNumberIn(const TextField& input) {
    if (const std::optional<int> number = ParseInt(input.Text()))
        return *number;
    throw std::runtime_error(Concat("\"", input.Text(), "\" is no whole number"));
}

} // namespace

void CenterManager::Wake() {
    PanelTool::Wake();
    draft.resize(1);
    bgColorImg = Field<Image>("view");
    dragArea_x = &AddInput("dragArea_x", "2048");
    dragArea_y = &AddInput("dragArea_y", "3072");
    useBoundary = Templates::I().Instantiate("UIPrefab/Authoring/Boundary", *Field("commands")).Get<Toggle>();
    playBtn = &AddCommand("playBtn", [this] { ChangePlayMode(!IsPlaying()); });
    ChangePlayMode(false);
}

void CenterManager::ChangePlayMode(bool on) {
    BuildStage(on);
}

void CenterManager::OnStageBuilt() {
    playBtn->Get<Image>()->color = IsPlaying() ? Color{1, 0, 0, 1} : Color{0, 1, 0, 1};
    playBtn->Child<Label>("Text")->SetText(IsPlaying() ? "停止动画" : "播放动画");
    // These pictures have more pixels than units.
    const Node& view = *Field("view");
    if (const Vec2 size = draft.at(0).head.mainSize; size.x > 0 && size.y > 0)
        Stage().GetNode().SetScale(std::min({1.f, view.Size().x / size.x, view.Size().y / size.y}));
    Stage().GetNode().SetWorldPosition(view.WorldBounds().Center());
}

Json CenterManager::Export() {
    const DraftPage& page = draft.at(0);
    RequireMainPicture(page);
    ChangePlayMode(false);
    const FinalJson head{.mainName = page.head.mainName,
                         .bgColor = bgColorImg->color.Hex().substr(0, rgbTextLength),
                         .layerWidth = float(WholeNumberIn(*dragArea_x)),
                         .layerHeight = float(WholeNumberIn(*dragArea_y)),
                         .useBoundary = useBoundary->IsOn(),
                         .mainWidth = page.head.mainSize.x,
                         .mainHeight = page.head.mainSize.y};
    Json clips = Json::Array{};
    for (const DraftClip& clip : page.clips)
        WriteClips(clip, clip.info.layer, nullptr, clips);
    return ToJson(head).Set("clipInfos", clips);
}

PanelTool::Reading CenterManager::Import(const Json& root) {
    if (!root["clipInfos"].IsArray())
        throw FormatError("配置信息为空");
    const auto file = FromJson<FinalJson>(root);
    DraftPage page{{.mainSize = {file.mainWidth, file.mainHeight}, .mainName = file.mainName}};
    for (int id = 0; const FindObjClipInfo& record : file.clipInfos) {
        // Only what stands directly in a layer can be a parent.
        const auto parent = std::ranges::find(page.clips, record.parent, [](auto& c) { return c.info.clipName; });
        const DraftClip* wanted = record.parent.empty() || parent == page.clips.end() ? nullptr : &*parent;
        page.Add(ToDraft(record, ++id), [wanted](const DraftClip& other) { return &other == wanted; });
    }
    return {{page}, [this, colour = file.bgColor] { bgColorImg->color = Color::Parse(colour).value_or(Color()); }};
}

} // namespace vistrel::scenes
