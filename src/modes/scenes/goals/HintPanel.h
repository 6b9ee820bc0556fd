#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

namespace vistrel {
class CanvasGroup;
class Label;
struct TipClause;
} // namespace vistrel

namespace vistrel::scenes {

// The text of that name among a level's hints, which may be null, or a notice that there is none.
std::string GetTipsStrByTag(const TipClause* tips, std::string_view tag);

// The feedback button's call for attention: it crouches, jumps, and bounces once.
Tween Hop(Owner owner, Node& image);

// The bubble at the goal bar ("Parts/HintPanel"): a goal's hint, the offer to buy it, or the way to undo a mistake.
// Its buttons "getBtn", "resetBtn" and "feedBackBtn" are the window's to answer.
class HintPanel : public Component {
public:
    // While it is set, the panel stays open.
    bool forbidClose = false;

    // Without a hint, it offers one. The bubble shows to which entry it belongs.
    void ShowTips(const Node& entry, std::optional<std::string> hint, bool forbidden);
    void CloseTips();
    // At once, and whatever forbids it.
    void Reset();
    const std::string& HintText() const;

    void Wake() override;
    void Update() override;

    // Spares: nothing in the game calls these.

    // Indents each paragraph of the hint, as Chinese text is.
    void settext();

private:
    void FitText();
    float RoomInColumn() const;
    void Animate(float target);
    void PointAt(const Node& entry);

    CanvasGroup* tipscg = nullptr;
    Label* tipsText = nullptr;
    Label* resetText = nullptr;
    Node* getTipBtn = nullptr;
    Node* resetBtn = nullptr;
    Node* m_FeedBackBtn = nullptr;
    Node* m_FeedBackImg = nullptr;
    Node* m_Pointer = nullptr;
    Node* m_Selected = nullptr;
    Ref<const Node> pointedAt;
    Tween seq;
    Tween feedBtnTween;
    bool tipsActive = false;
    float tipShowDuration = 0;
    float fittedWidth = 0;
};

} // namespace vistrel::scenes
