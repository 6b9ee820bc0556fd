#pragma once

#include "engine/base/Signal.h"
#include "engine/input/Pointer.h"
#include "engine/scene/Node.h"
#include "modes/cases/module/CaseFiles.h"

namespace vistrel::cases {

// The picture of a case, with an invisible node on each place that can answer a doubt. Doubts count from 0, and all
// points are in the world.
class DetectiveGame : public Component, public ClickHandler {
public:
    // A tap this near to a node's middle, along both axes, still hits it.
    static constexpr float tolerancePixels = 60;

    Signal<Vec2> onTap;

    // Replaces the case that it holds.
    void InitResView(const GameConfig& config, SpritePtr picture);
    bool IsClickTarget(Vec2 point, int targetIndex) const;
    // Of the first node that answers it.
    Vec2 GetTargetPos(int targetIndex) const;

    void LateUpdate() override { InitContentSize(); }
    void OnClick(const PointerEvent& event) override { onTap.Emit(event.world); }

private:
    void InitContentSize();

    Node* content = nullptr;
    std::map<std::string, std::vector<Node*>> items; // by the doubt's number from "1"
};

} // namespace vistrel::cases
