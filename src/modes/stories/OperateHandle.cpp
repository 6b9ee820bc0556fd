#include "modes/stories/OperateHandle.h"

#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"

namespace vistrel::stories {
namespace {

constexpr int slowMode = 1;
constexpr float slowFactor = 5;
constexpr float resetSeconds = 0.2f;

float Fraction(float value, float size) {
    return size > 0 ? Clamp01(value / size) : 0;
}

} // namespace

void OperateHandle::Wake() {
    targetRect = GetNode().FindField("targetRect");
    scaler = GetNode().FindField("scaler");
    layer = targetRect ? targetRect->SiblingIndex() : 0;
}

void OperateHandle::Initialize() {
    scaler->SetScale(1);
}

void OperateHandle::SetInfo(float min, float max, float speed) {
    minScale = min;
    maxScale = max;
    zoomSpeed = speed;
}

void OperateHandle::SetAction(Action on, Action off) {
    _onTick = std::move(on);
    _offTick = std::move(off);
}

void OperateHandle::ResetMinScale() {
    scaler->SetScale(minScale);
    tween::Scale(*targetRect, minScale, resetSeconds);
}

void OperateHandle::Update() {
    if (!targetRect)
        return;
    const std::vector<Touch>& fingers = Input::I().Touches();
    if (fingers.size() < 2)
        return End();
    const Vec2 first = fingers[0].screenPixel, second = fingers[1].screenPixel;
    const float now = (first - second).Length();
    if (!onZoom) {
        distance = now;
        Begin((first + second) / 2);
    }
    Zoom(now - std::exchange(distance, now));
}

void OperateHandle::Begin(Vec2 middlePixel) {
    onZoom = true;
    const Vec2 middle = Screen::I().ToWorld(middlePixel);
    if (Mode == slowMode) {
        Invoke(_onTick);
        m_OriginPivot = targetRect->Pivot();
        const Vec2 place = targetRect->ToLocal(middle) - targetRect->LocalRect().min;
        MovePivot({Fraction(place.x, targetRect->Size().x), Fraction(place.y, targetRect->Size().y)});
    } else {
        scaler->SetWorldPosition(middle);
        targetRect->SetParent(*scaler, Node::Keep::World);
    }
}

void OperateHandle::Zoom(float way) {
    Node& zoomed = Mode == slowMode ? *targetRect : *scaler;
    const float scale = zoomed.Scale().x;
    const bool isAtLimit = way > 0 ? scale >= maxScale : scale <= minScale;
    if (way == 0 || (isAtLimit && Mode != slowMode))
        return;
    if (Mode != slowMode)
        zoomed.SetScale(std::clamp(scale + way * Time::Delta() * zoomSpeed, minScale, maxScale));
    else if (isAtLimit)
        zoomed.SetScale(way > 0 ? maxScale : minScale);
    else
        zoomed.SetScale(scale + std::copysign(Time::Delta() * zoomSpeed * slowFactor, way));
}

void OperateHandle::End() {
    if (!std::exchange(onZoom, false))
        return;
    if (Mode == slowMode) {
        MovePivot(m_OriginPivot);
        Invoke(_offTick);
    } else {
        targetRect->SetParent(GetNode(), Node::Keep::World);
        targetRect->SetSiblingIndex(layer);
    }
}

void OperateHandle::MovePivot(Vec2 pivot) {
    const Vec2 way = targetRect->Size() * targetRect->Scale() * (pivot - targetRect->Pivot());
    targetRect->SetPivot(pivot);
    targetRect->SetPosition(targetRect->Position() + way);
}

} // namespace vistrel::stories
