#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

namespace vistrel::stories {

// Spares: nothing in the game uses it.

// Zooms a picture with two fingers. A template gives it to the parent of the picture, which is its field "targetRect",
// and of an empty node, its field "scaler".
class OperateHandle : public Component {
public:
    float minScale = 1;
    float maxScale = 2;
    float zoomSpeed = 0.2f;
    // 1: at its own speed, however fast the fingers move.
    int Mode = 0;

    void Initialize();
    void SetInfo(float min, float max, float speed);
    // Told when a zoom of mode 1 starts and ends.
    void SetAction(Action on, Action off);
    bool OnZoom() const { return onZoom; }
    void ResetMinScale();

    void Wake() override;
    void Update() override;

    template <class F> friend void Describe(F& f, OperateHandle& r) {
        f("minScale", r.minScale);
        f("maxScale", r.maxScale);
        f("zoomSpeed", r.zoomSpeed);
        f("Mode", r.Mode);
    }

private:
    void Begin(Vec2 middlePixel);
    void End();
    void Zoom(float way);
    // The picture stays where it is.
    void MovePivot(Vec2 pivot);

    Node* targetRect = nullptr;
    Node* scaler = nullptr; // carries the zoom of mode 0
    int layer = 0;          // the picture's place among its siblings
    bool onZoom = false;
    float distance = 0; // between the fingers in the last frame, in pixels
    Vec2 m_OriginPivot;
    Action _onTick;
    Action _offTick;
};

} // namespace vistrel::stories
