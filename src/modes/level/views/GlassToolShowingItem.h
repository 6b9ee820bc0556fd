#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace vistrel {

class HollowOutImage;

// The magnifier's spotlight: the screen darkens but for a lens that closes in on the target, the only place that still
// takes taps. The window manager holds the one instance.
class GlassToolShowingItem : public Component {
public:
    static GlassToolShowingItem& Fetch();
    // Destroys it, if there is one.
    static void Hide();

    // In design units, from the middle of the screen.
    void Show(Vec2 targetPos, float startRadius, float endRadius, float duration, Node& targetRect);
    // Closes in on a target that may move, down to that radius.
    void ShowAndFollow(float radius, Node& targetRect);
    // The same around all of the target, as a part of the level's window, so that it stays behind the popups.
    void ShowWithin(Node& window, Node& targetRect, float pictureScale);

    void Wake() override;
    void LateUpdate() override;

private:
    HollowOutImage* hollowImg = nullptr;
    Node* m_Lens = nullptr;
    Ref<Node> m_Target;
};

} // namespace vistrel
