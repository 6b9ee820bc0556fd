#pragma once

#include "engine/ui/ScrollView.h"

namespace vistrel {

// Pans the map, which is its own node, and can keep the areas that are not open yet out of reach.
class FindObjScrollRect : public ScrollView {
public:
    static constexpr int noLimit = 4;

    // A finger has come down on the map.
    Signal<> onPressed;

    // The position at which the first area just fills the view, from the size of the screen or as it is.
    void SetScreen(Vec2 canvas, float bannerHeight);
    void SetMin(float minY, float minX);
    // Moves the map back within that limit.
    void StopMove();

    void OnPress(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void LateUpdate() override;

    // Spares: nothing in the game calls these.

    // The last area that can be reached; from 3 on, all of them.
    void SetLevel(int level) { _level = level; }

private:
    enum class Border { None, X, Y };

    Vec2 OutOfLastArea(Vec2 position);

    float MinX = 540;
    float MinY = 960;
    Border _oneWay = Border::None; // along which the map slides

    // For the spares.
    int _level = noLimit;
};

} // namespace vistrel
