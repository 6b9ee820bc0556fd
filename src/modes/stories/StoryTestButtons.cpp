#include "modes/stories/StoryTestButtons.h"

#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/engine/DecodePage.h"
#include "modes/stories/DetectiveGameWindow.h"
#include "modes/stories/DetectiveManager.h"

namespace vistrel::stories {
namespace {

constexpr Color layerColor{0, 1, 0, 0.4f};
constexpr Color clipColor{1, 0, 0, 0.3f};
constexpr Color goalColor{0, 0, 1, 0.5f};

} // namespace

void StoryTestButtons::Wake() {
    Node* restart = Field("m_RestartBtn");
    Node* showAreas = Field("m_ShowOperateAreaBtn");
    DetectiveManager::OnGatedClick(*restart, this, [this] { window.RestartGame(); });
    DetectiveManager::OnGatedClick(*showAreas, this, [this] { ToggleOperateAreas(); });
    DetectiveManager::OnGatedClick(*Field("m_HideTestBtn"), this, [restart, showAreas] {
        for (Node* button : {restart, showAreas})
            button->SetActive(!button->IsActiveSelf());
    });
}

void StoryTestButtons::ToggleOperateAreas() {
    const bool wereShown = !areas.empty() && areas.front();
    for (const Ref<Node>& area : std::exchange(areas, {}))
        if (area)
            area->Destroy();
    if (wereShown || window.Scene().Pages().empty())
        return;
    AddArea(window.Scene().Pages().front()->MainImage().GetNode(), layerColor);
    for (const scenes::ZuTrigger* clip : window.Scene().Triggers())
        if (const bool isGoal = clip->Script().goalItem; isGoal || clip->Img().takesTaps)
            AddArea(clip->GetNode(), isGoal ? goalColor : clipColor, clip->Img().tapPadding);
}

void StoryTestButtons::AddArea(Node& parent, Color color, Insets insets) {
    Node& area = parent.AddChild(parent.name + "_OperateArea");
    area.Stretch(insets);
    area.Add<Image>().color = color;
    areas.emplace_back(area);
}

} // namespace vistrel::stories
