#include "modes/level/picture/PictureView.h"

#include "shell/windows/widgets/OperateHandle.h"

namespace vistrel {
namespace {

constexpr float demonstrationZoom = 1.5f;
constexpr float focusMargin = 200;

Vec2 Within(Vec2 point, const Rect& limits) {
    return {std::clamp(point.x, limits.min.x, limits.max.x), std::clamp(point.y, limits.min.y, limits.max.y)};
}

} // namespace

void PictureView::Wake() {
    ScrollView::Wake();
    operateHandle = GetNode().Parent()->GetAbove<OperateHandle>();
    if (!operateHandle) {
        operateHandle = &GetNode().GetOrAdd<OperateHandle>();
        operateHandle->SetTargetRect(Content());
        operateHandle->SetAction(this, [this] { glide.Kill(); }, {});
    }
    onDragBegin.Add(this, [this] {
        if (horizontal)
            glide.Kill();
    });
}

void PictureView::Update() {
    if (GetNode().Size() != fittedSize)
        Fit();
}

void PictureView::SetPicture(Vec2 playSize, Vec2 scenerySize, Margin when) {
    margin = when;
    Content().SetSize(playSize);
    bleed = Vec2{std::max(scenerySize.x - playSize.x, 0.f), std::max(scenerySize.y - playSize.y, 0.f)} / 2;
    Fit();
    SetZoom(1);
}

void PictureView::Fit() {
    const float zoom = Zoom();
    const Vec2 point = PointInMiddle();
    const Vec2 playSize = Content().Size();
    fittedSize = GetNode().Size();
    layersOriginScale = std::min(fittedSize.x / playSize.x, fittedSize.y / playSize.y);
    operateHandle->SetInfo(layersOriginScale, layersOriginScale * findTargetScale, operateHandle->zoomSpeed);
    Place(zoom, PositionFor(zoom, point));
    onFitted.Emit();
}

float PictureView::Zoom() const {
    return Content().Scale().x / layersOriginScale;
}

Vec2 PictureView::PointInMiddle() const {
    return -Content().Position() / Content().Scale().x;
}

Rect PictureView::LimitsAt(float zoom, Margin when) const {
    const float closeness = when == Margin::Always ? 1 : Clamp01((zoom - 1) / (findTargetScale - 1));
    const Vec2 shown = (Content().Size() + bleed * 2 * closeness) * (layersOriginScale * zoom);
    const Vec2 spare = shown - GetNode().Size();
    return Rect::Around({}, {std::max(spare.x, 0.f), std::max(spare.y, 0.f)});
}

Vec2 PictureView::PositionFor(float zoom, Vec2 picturePoint) const {
    return Within(-picturePoint * (layersOriginScale * zoom), LimitsAt(zoom, Margin::GrowsWithZoom));
}

Vec2 PictureView::PositionInFocus(Vec2 picturePoint) const {
    const Vec2 view = GetNode().Size();
    const Vec2 focus = view - Vec2{focusMargin, focusMargin} * 2;
    const Vec2 spare = Content().Size() * Content().Scale() - view;
    const auto around = [](Vec2 center, Vec2 size) {
        return Rect::Around(center, {std::max(size.x, 0.f), std::max(size.y, 0.f)});
    };
    const Vec2 wanted = Within(Content().Position(), around(-picturePoint * Content().Scale(), focus));
    return Within(wanted, around({}, spare));
}

void PictureView::Place(float zoom, Vec2 position) {
    StopMovement();
    Content().SetScale(layersOriginScale * zoom);
    Content().SetPosition(position);
}

void PictureView::SetZoom(float zoom, Vec2 picturePoint) {
    glide.Kill();
    Place(zoom, PositionFor(zoom, picturePoint));
}

void PictureView::GlideTo(float zoom, Vec2 picturePoint, float seconds) {
    glide.Kill();
    const auto step = [=, this, fromZoom = Zoom(), from = Content().Position()](float t) {
        Place(Lerp(fromZoom, zoom, t), Lerp(from, PositionFor(zoom, picturePoint), t));
    };
    glide = tween::Value(this, 0, 1, seconds, step).SetEase(Ease::InOutSine);
}

void PictureView::SlideTo(Vec2 position, float seconds) {
    glide.Kill();
    const auto step = [this, position, from = Content().Position()](float t) {
        Place(Zoom(), Lerp(from, position, t));
    };
    glide = tween::Value(this, 0, 1, seconds, step).SetEase(Ease::InOutSine);
}

void PictureView::DemonstrateZoom(float seconds) {
    glide.Kill();
    const float zoom = Zoom();
    const auto step = [this, point = PointInMiddle()](float value) { Place(value, PositionFor(value, point)); };
    glide = tween::Sequence(this)
                .Append(tween::Value(this, zoom, zoom * demonstrationZoom, seconds, step))
                .Wait(seconds)
                .Append(tween::Value(this, zoom * demonstrationZoom, zoom, seconds, step));
}

void PictureView::DemonstratePan(Vec2 by, float seconds) {
    glide.Kill();
    const auto step = [this, by, from = Content().Position()](float t) { Place(Zoom(), Clamped(from) + by * t); };
    glide = tween::Sequence(this)
                .Append(tween::Value(this, 0, 1, seconds, step))
                .Wait(seconds)
                .Append(tween::Value(this, 1, 0, seconds, step));
}

void PictureView::AllowZoom(bool allow) {
    operateHandle->allowZoom = allow;
}

} // namespace vistrel
