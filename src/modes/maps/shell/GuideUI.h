#pragma once

#include "modes/maps/shell/GuideManager.h"
#include "modes/maps/shell/UIBase1.h"

namespace vistrel::maps {

// Shows a guide step: a dimmer with a round hole, a hand and a tip. Its template is "maps/GuideUI"; call Init first.
class GuideUI : public UIBase1 {
public:
    using TouchAction = std::function<void(const std::string& callFuncName, const std::string& guideKey)>;

    static constexpr float usualHole = 100;

    void Show(bool isShow) override { Show(isShow, false, false); }
    void Show(bool isShow, bool isShowBlack, bool isBlock);
    // From the middle of the overlay, with its radius. None: no hole.
    void SetRoundPos(std::optional<Vec2> center, float size = usualHole);
    void ShowTips(const GuideConfig& guide);

    void ShowPinchTip(const GuideConfig& guide);
    // `call` runs when the hole is pressed, which is at the step's hand position or follows a control.
    void ShowTouch(const GuideConfig& guide, TouchAction call, Node* control = nullptr);
    // The hole is on a node of the map, moved by `delta` design units, and follows it.
    void ShowGuideRoundTip(Node& target, Vec2 delta, const GuideConfig& guide, float size = usualHole);
    // Without a hole, since the bar lies over the dimmer. The hand points at the bar's count, wherever that stands, and
    // the step's tip is raised above the banner.
    void ShowCollectAll(GuideConfig& guide, Node& barCount);

    void LateUpdate() override;

    Ref<Node> Target;

    // Spares: nothing in the game calls these.
    void ShowGuideHand(bool isGuide) { SetChildActive("Hand", isGuide); }

private:
    void ShowStep(const GuideConfig& guide, std::string_view handAnimation);
    void PointAt(Vec2 place);

    Ref<Node> pointedControl;
    Ref<Node> count;
    Vec2 targetDelta;
    Vec2 tipsPos;
    float hole = usualHole;
};

} // namespace vistrel::maps
