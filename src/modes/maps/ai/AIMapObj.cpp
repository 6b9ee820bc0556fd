#include "modes/maps/ai/AIMapObj.h"

#include "core/base/Search.h"
#include "engine/ui/BoxCollider.h"
#include "shell/hub/facade/BigMapMiddlewareUtil.h"

namespace vistrel::maps {
namespace {

constexpr float hitBoxFactor = 1.2f;

// One experiment does without the figures.
bool IsLeftOut(const std::string& resName) {
    using Facade = BigMapMiddlewareUtil;
    return resName == "play_ic_correct" ||
           (resName.find("juese") != resName.npos &&
            Facade::GetTarAbTestOption("VTCleanRoom_2024712") == Facade::AbTestOption::B);
}

} // namespace

void AIMapObj::Place(const AI_MapConfig& map, const MapPackage& package) {
    for (const TargetDataPtr& decoy : map.NormalObjList)
        AddObj(*decoy, package, false);
    for (const TargetDataPtr& target : map.TargetObjList)
        AddObj(*target, package, true);
}

void AIMapObj::AddObj(const TargetData& data, const MapPackage& package, bool isTarget) {
    if (IsLeftOut(data.ResName))
        return;
    Node& node = GetNode().AddChild(isTarget ? "tarObj" : data.Name);
    node.SetPosition(data.Pos);
    if (data.Scale != Vec2{})
        node.SetScale(data.Scale);
    node.SetEuler(data.Rotation);
    SpriteRenderer& picture = node.Add<SpriteRenderer>();
    picture.sortingOrder = std::max(data.Layer, 0);
    package.Dress(picture, data.ResName);
    if (!isTarget)
        return;
    node.Add<BoxCollider>().size = picture.LocalRect().Size() * hitBoxFactor;
    targets.push_back({.data = data.Copy(), .node = node});
}

AIMapObj::Target* AIMapObj::TargetAt(Vec2 world) {
    const BoxCollider* box = BoxCollider::TopAt(world);
    return box ? FindRow(targets, &Target::node, &box->GetNode()) : nullptr;
}

} // namespace vistrel::maps
