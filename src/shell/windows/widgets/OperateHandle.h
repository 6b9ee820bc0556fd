#pragma once

#include "engine/scene/Node.h"

#include <vector>

namespace vistrel {

// Zooms a picture about two fingers, or about the pointer with the wheel, and keeps it within the limits of the scroll
// view whose content it is. It may sit on any node. A gesture counts only where the picture, or its viewport, is what
// a tap would hit, so nothing zooms below a popup or a toolbar. Disable it to switch zooming off.
class OperateHandle : public Component {
public:
    static constexpr int followsFingers = 0;
    static constexpr int gradual = 1; // at five times the zoom speed a second, however far the fingers move

    float minScale = 1;
    float maxScale = 2;
    float zoomSpeed = 0.2f;
    int Mode = followsFingers;
    // When off, no gesture zooms; a pair of pictures still moves together.
    bool allowZoom = true;

    // The picture. Its scroll view leaves the wheel to the zoom from now on.
    void SetTargetRect(Node& targetRect) { SetTargets({&targetRect}); }
    void SetInfo(float min, float max, float speed);
    // Told when a zoom starts and ends.
    void SetAction(Owner owner, Action onStart, Action onEnd);

    void Update() override;
    void OnDisable() override { EndZoom(); }

    template <class F> friend void Describe(F& f, OperateHandle& r) {
        f("minScale", r.minScale);
        f("maxScale", r.maxScale);
        f("zoomSpeed", r.zoomSpeed);
        f("Mode", r.Mode);
    }

    // Spares: nothing in the game calls these.

    // Back to scale 1.
    void Initialize();
    bool OnZoom() const { return gesture != Gesture::None; }

protected:
    void SetTargets(std::vector<Ref<Node>> pictures);
    // Gives all pictures this one's scale and position.
    void Follow(const Node& leader);

    std::vector<Ref<Node>> targets;

private:
    enum class Gesture { None, Pinch, Wheel };

    void Pinch(Vec2 firstPixel, Vec2 secondPixel);
    void TurnWheel(float steps);
    void EaseToWheelScale();
    bool BeginZoom(Gesture kind, Vec2 screenPixel);
    void EndZoom();
    Node* PictureAt(Vec2 screenPixel) const;
    // Scales it so that what was under one pixel comes to lie under the other.
    void Zoom(float scale, Vec2 fromPixel, Vec2 toPixel);

    Gesture gesture = Gesture::None;
    Ref<Node> zoomed;
    Vec2 focusPixel;
    float fingerPixels = 0; // their distance in the last frame
    float wheelScale = 1;   // where the wheel's zoom is heading
    Action onZoomStart;
    Action onZoomEnd;
};

// The same for the two pictures of a level of differences, which always show the same part: zooming or dragging one
// moves both.
class OperateHandleThird : public OperateHandle {
public:
    void SetTargetRects(Node& first, Node& second);

    void LateUpdate() override;

private:
    Vec2 sharedPosition;
};

} // namespace vistrel
