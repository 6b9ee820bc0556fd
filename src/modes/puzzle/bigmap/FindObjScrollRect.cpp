#include "modes/puzzle/bigmap/FindObjScrollRect.h"

#include "engine/draw/Screen.h"

namespace vistrel {

void FindObjScrollRect::SetScreen(Vec2 canvas, float bannerHeight) {
    constexpr float barsHeight = 270;
    constexpr Vec2 design = Screen::designSize;
    const float minX = canvas.x > design.x ? design.x - (canvas.x + 20) / 2 : design.x / 2;
    SetMin((std::max(canvas.y, design.y) - barsHeight - bannerHeight) / 2 - 15, minX);
}

void FindObjScrollRect::SetMin(float minY, float minX) {
    constexpr float glimpse = 100; // of the next area
    MinY = minY - glimpse;
    MinX = minX - glimpse;
}

void FindObjScrollRect::StopMove() {
    const Vec2 position = Content().Position();
    Vec2 allowed = position;
    if (_level == 0)
        allowed.x = std::max(allowed.x, MinX);
    if (_level == 0 || _level == 1)
        allowed.y = std::max(allowed.y, MinY);
    if (_level == 2)
        allowed = OutOfLastArea(position);
    if (allowed != position) {
        Content().SetPosition(allowed);
        StopMovement();
    }
}

Vec2 FindObjScrollRect::OutOfLastArea(Vec2 position) {
    const Vec2 clearance = position - Vec2{MinX, MinY};
    if (clearance.x < 0 && clearance.y < 0) {
        if (_oneWay == Border::None)
            _oneWay = clearance.x > clearance.y ? Border::X : Border::Y;
        return _oneWay == Border::X ? Vec2{MinX, position.y} : Vec2{position.x, MinY};
    }
    if (_oneWay == Border::X ? std::abs(clearance.x) > 0.05f : std::abs(clearance.y) > 0.1f)
        _oneWay = Border::None;
    return position;
}

void FindObjScrollRect::OnPress(const PointerEvent& event) {
    ScrollView::OnPress(event);
    onPressed.Emit();
}

void FindObjScrollRect::OnDrag(const PointerEvent& event) {
    ScrollView::OnDrag(event);
    StopMove();
}

void FindObjScrollRect::LateUpdate() {
    ScrollView::LateUpdate();
    if (!IsDragging() && velocity != Vec2{})
        StopMove();
}

} // namespace vistrel
