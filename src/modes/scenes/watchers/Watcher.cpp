#include "modes/scenes/watchers/Watcher.h"

#include "engine/base/Time.h"
#include "modes/scenes/watchers/Fingers.h"
#include "modes/scenes/watchers/Sensors.h"
#include "modes/scenes/watchers/Strokes.h"
#include "modes/scenes/watchers/Waiting.h"

namespace vistrel::scenes {
namespace {

template <class T> std::unique_ptr<Watcher> Make() {
    return std::make_unique<T>();
}

// Scripts rely on this order: a clause that one kind leads to is seen by the later ones in the same frame.
constexpr std::pair<ActionType, std::unique_ptr<Watcher> (*)()> watcherTable[] = {
    {ActionType::None, Make<watch::None>},
    {ActionType::WaitTime, Make<watch::WaitTime>},
    {ActionType::Press, Make<watch::Press>},
    {ActionType::Drag, Make<watch::Drag>},
    {ActionType::Touch, Make<watch::Touch>},
    {ActionType::Shake, Make<watch::Shake>},
    {ActionType::Overturn, Make<watch::Overturn>},
    {ActionType::MultiFinger, Make<watch::MultiFinger>},
    {ActionType::MultiSlide, Make<watch::MultiSlide>},
    {ActionType::MultiPress, Make<watch::MultiPress>},
    {ActionType::UVScroll, Make<watch::UVScroll>},
    {ActionType::DoubleFingerZoom, Make<watch::DoubleFingerZoom>},
    {ActionType::DoubleFingerZoomPro, Make<watch::DoubleFingerZoomPro>},
    {ActionType::Gyroscope, Make<watch::Gyroscope>},
    {ActionType::GyroscopePro, Make<watch::GyroscopePro>},
    {ActionType::GyroAttitude, Make<watch::GyroAttitude>},
    {ActionType::Rotate, Make<watch::Rotate>},
    {ActionType::Erasure, Make<watch::Erasure>},
    {ActionType::PhoneCharging, Make<watch::PhoneCharging>},
    {ActionType::ErasureTarget, Make<watch::ErasureTarget>},
    {ActionType::DrawLine, Make<watch::DrawLine>},
};

} // namespace

std::vector<std::pair<ActionType, std::unique_ptr<Watcher>>> MakeWatchers(KindSet<ActionType> kinds) {
    std::vector<std::pair<ActionType, std::unique_ptr<Watcher>>> watchers;
    for (const auto& [kind, make] : watcherTable)
        if (kinds.Has(kind))
            watchers.emplace_back(kind, make());
    return watchers;
}

bool Continuity::IsRunning() const {
    return lastFrame >= Time::Frame() - 1;
}

bool Continuity::Keep() {
    const bool isNew = !IsRunning();
    lastFrame = Time::Frame();
    return isNew;
}

bool Continuity::End() {
    const bool wasRunning = IsRunning();
    lastFrame.reset();
    return wasRunning;
}

Vec2 SignsOf(Direction direction) {
    constexpr Vec2 signs[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}};
    const size_t index = static_cast<size_t>(direction);
    return index < std::size(signs) ? signs[index] : Vec2{};
}

bool HasSlid(Vec2 way, Direction direction, float distance) {
    const Vec2 signs = SignsOf(direction);
    const Vec2 along = way * signs;
    return signs != Vec2{} && (signs.x == 0 || along.x > distance) && (signs.y == 0 || along.y > distance);
}

} // namespace vistrel::scenes
