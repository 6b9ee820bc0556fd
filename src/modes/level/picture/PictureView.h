#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/ScrollView.h"

namespace vistrel {

class OperateHandle;

// The room between the bars, through which a level's picture is panned and zoomed. Its first child is the play area,
// all of which is in view at rest. Views that stand below one OperateHandle share it; any other view has its own.
class PictureView : public ScrollView {
public:
    static constexpr float findTargetScale = 3; // also the closest zoom

    // When the scenery around the play area can be pulled in, so that no target is stuck under a button.
    enum class Margin { GrowsWithZoom, Always };

    Signal<> onFitted; // the picture has another scale at rest

    // In picture pixels; the scenery has the same middle as the play area. Comes to rest at once.
    void SetPicture(Vec2 playSize, Vec2 scenerySize, Margin when = Margin::GrowsWithZoom);
    // Design units a picture pixel, at rest.
    float RestScale() const { return layersOriginScale; }
    // 1 at rest.
    float Zoom() const;
    bool IsGliding() const { return glide.IsActive(); }

    // Where the picture lies with that point as near to the middle as the edges allow.
    Vec2 PositionFor(float zoom, Vec2 picturePoint) const;
    // Where it lies once that point is clear of the view's edges, as far as the picture's own allow.
    Vec2 PositionInFocus(Vec2 picturePoint) const;
    void SetZoom(float zoom, Vec2 picturePoint = {});
    // There. The player's own drag or zoom ends it.
    void GlideTo(float zoom, Vec2 picturePoint, float seconds);
    // As it is, to any position.
    void SlideTo(Vec2 position, float seconds);
    // Closer by half, and back.
    void DemonstrateZoom(float seconds);
    // By that many design units, and back.
    void DemonstratePan(Vec2 by, float seconds);

    void AllowZoom(bool allow);
    void AllowPan(bool allow) { horizontal = vertical = allow; }

    Rect Limits() const override { return LimitsAt(Zoom(), margin); }
    void Wake() override;
    void Update() override;

private:
    Rect LimitsAt(float zoom, Margin when) const;
    Vec2 PointInMiddle() const;
    void Place(float zoom, Vec2 position);
    void Fit();

    OperateHandle* operateHandle = nullptr;
    Vec2 bleed; // of the scenery, beyond each edge of the play area
    Margin margin = Margin::GrowsWithZoom;
    Vec2 fittedSize;
    float layersOriginScale = 1;
    Tween glide;
};

} // namespace vistrel
