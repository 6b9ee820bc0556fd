#pragma once

#include "engine/base/Math.h"
#include "engine/base/Signal.h"
#include "engine/base/Single.h"

namespace vistrel {

// The screen's measures, and the three units that meet on it: pixels (from the bottom left), design units (a canvas of
// at least 1080 x 1920, but for screens a little wider than that) and world units (from the middle).
class Screen : public Single<Screen> {
public:
    static constexpr Vec2 designSize{1080, 1920};
    static constexpr float widestMatchedByWidth = 0.5729167f;
    static constexpr float leastWide = 1.25f;
    // Level files and many rules hold world values, so this never changes: the camera is fitted instead.
    static constexpr float worldPerUnit = 0.0052f;

    Vec2 pixelSize = designSize;
    Insets notchPixels; // what lies outside the safe area
    float dpi = 96;
    bool rightToLeft = false; // set by Scene::SetRightToLeft
    bool isMinimized = false;
    Color background = Color::White();

    Signal<bool> onFocus;

    float PixelsPerUnit() const {
        return pixelSize.x / pixelSize.y <= widestMatchedByWidth ? pixelSize.x / designSize.x
                                                                 : pixelSize.y / designSize.y;
    }
    Vec2 CanvasSize() const { return pixelSize / PixelsPerUnit(); }
    // Much wider than high, so there is room for controls beside a picture. See WidePlace.
    bool IsWide() const { return pixelSize.x >= leastWide * pixelSize.y; }

    // As the interface's camera sees them.
    Vec2 ToWorld(Vec2 screenPixel) const { return (screenPixel - pixelSize / 2) * (worldPerUnit / PixelsPerUnit()); }
    Vec2 ToPixel(Vec2 world) const { return world * (PixelsPerUnit() / worldPerUnit) + pixelSize / 2; }
};
extern template class Single<Screen>;

} // namespace vistrel
