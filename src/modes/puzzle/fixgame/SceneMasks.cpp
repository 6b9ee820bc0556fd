#include "modes/puzzle/fixgame/SceneMasks.h"

#include "engine/ui/ImageMask.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/DecodePage.h"

namespace vistrel {
namespace {

constexpr const char* reservedNames[] = {"UpBGMask", "DownBGMask", "UpMaskBorder", "DownMaskBorder"};
constexpr float margin = 50;
constexpr float mostGrowth = 245;

void AdaptPage(const scenes::ClipScene& scene, scenes::DecodePage& page, const scenes::ScenePage& record) {
    std::vector<Node*> nodes;
    for (const char* name : reservedNames) {
        const auto clip = std::ranges::find_if(scene.Triggers(), [&](const scenes::ZuTrigger* candidate) {
            return candidate->GetNode().name == name && candidate->GetNode().IsWithin(page.GetNode());
        });
        const auto described = std::ranges::find(record.clipInfos, name, &scenes::ClipInfo::objName);
        if (clip == scene.Triggers().end() || described == record.clipInfos.end())
            return;
        // The save has the place to which it was moved the last time.
        nodes.emplace_back(&(*clip)->GetNode())->SetPosition(described->position);
    }

    page.MainImage().sprite = nullptr;
    page.MainImage().color = Color::Clear();
    Node& up = *nodes[0];
    Node& down = *nodes[1];
    up.Add<ImageMask>();
    down.Add<ImageMask>();

    Node& parent = *up.Parent();
    const Affine toParent = parent.World().Inverse();
    const Rect room = toParent.Bounds(scene.contentRect);
    const float gap = std::min(room.max.y - toParent.Bounds(up.WorldBounds()).max.y,
                               toParent.Bounds(down.WorldBounds()).min.y - room.min.y);
    const float growth = std::clamp(gap - margin, 0.f, mostGrowth);
    for (int index = 0; Node * node : nodes) {
        node->SetParent(parent, Node::Keep::World);
        node->SetHeight(node->Size().y + growth);
        node->SetY(node->Position().y + (index % 2 == 0 ? growth : -growth) / 2);
        node->SetSiblingIndex(index++);
    }
}

} // namespace

void AdaptContentSize(const scenes::ClipScene& scene, const scenes::SceneLevel& level) {
    for (size_t index = 0; index < level.pages.size(); ++index)
        AdaptPage(scene, *scene.Pages()[index], level.pages[index]);
}

} // namespace vistrel
