#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/ScrollView.h"

namespace vistrel {

class OperateHandle;

// The room between the bars, through which a level's picture is panned and zoomed. Its first child is the play area.
// At rest all of that is in view and stays put; the closer the zoom, the more of the scenery around it can be pulled
// in, so that no target is stuck under a button.
class PictureView : public ScrollView {
public:
    static constexpr float findTargetScale = 3; // also the closest zoom

    // In picture pixels; the scenery has the same middle as the play area. Comes to rest at once.
    void SetPicture(Vec2 playSize, Vec2 scenerySize);
    // Design units a picture pixel, at rest.
    float RestScale() const { return layersOriginScale; }
    // 1 at rest.
    float Zoom() const;
    bool IsGliding() const { return glide.IsActive(); }

    void SetZoom(float zoom, Vec2 picturePoint = {});
    // Brings that point as near to the middle as the edges allow. The player's own drag or zoom ends it.
    void GlideTo(float zoom, Vec2 picturePoint, float seconds);
    // Glides after a point that has wandered off.
    void KeepInSight(Vec2 picturePoint);
    // Closer by half, and back.
    void DemonstrateZoom(float seconds);

    void AllowZoom(bool allow);
    void AllowPan(bool allow) { horizontal = vertical = allow; }

    Rect Limits() const override { return LimitsAt(Zoom()); }
    void Wake() override;
    void Update() override;

private:
    Rect LimitsAt(float zoom) const;
    Vec2 PositionFor(float zoom, Vec2 picturePoint) const;
    Vec2 PointInMiddle() const;
    void Place(float zoom, Vec2 position);
    void Fit();

    OperateHandle* operateHandle = nullptr;
    Vec2 bleed; // of the scenery, beyond each edge of the play area
    Vec2 fittedSize;
    float layersOriginScale = 1;
    Tween glide;
};

} // namespace vistrel
