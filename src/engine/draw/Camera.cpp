#include "engine/draw/Camera.h"

#include "engine/draw/Screen.h"

namespace vistrel {
namespace {

struct RunningCameras : Single<RunningCameras> {
    std::vector<Camera*> all;
};

Affine LookAt(Vec2 worldCenter, float pixelsPerWorld) {
    return {{pixelsPerWorld, 0}, {0, pixelsPerWorld}, Screen::I().pixelSize / 2 - worldCenter * pixelsPerWorld};
}

} // namespace

const std::vector<Camera*>& Camera::All() {
    return RunningCameras::I().all;
}

Affine Camera::WorldToPixel() const {
    constexpr float smallestHalfHeight = 1e-4f;
    return LookAt(GetNode().WorldPosition(), Screen::I().pixelSize.y / 2 / std::max(halfHeight, smallestHalfHeight));
}

Rect Camera::WorldBounds() const {
    return {ToWorld({}), ToWorld(Screen::I().pixelSize)};
}

void Camera::OnEnable() {
    RunningCameras::I().all.push_back(this);
}

void Camera::OnDisable() {
    std::erase(RunningCameras::I().all, this);
}

Affine WorldToPixel(const Camera* camera) {
    return camera ? camera->WorldToPixel() : LookAt({}, Screen::I().PixelsPerUnit() / Screen::worldPerUnit);
}

} // namespace vistrel
