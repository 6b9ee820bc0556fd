#include "engine/input/MouseFingers.h"

#include "engine/draw/Screen.h"
#include "engine/input/Input.h"

namespace vistrel {
namespace {

constexpr float fingerGap = 12; // in design units, so that all fit on a small thing

} // namespace

void MouseFingers::SetKeys(Keys newKeys) {
    if (!keys.mirrorsHere)
        mirrorPoint = pointer;
    keys = newKeys;
    if (!keys.leavesFingers)
        for (const Finger& finger : std::exchange(resting, {}))
            Input::I().FeedRelease(finger.id, finger.offset);
}

void MouseFingers::Press(Vec2 screenPixel) {
    pointer = screenPixel;
    moving.clear();
    const auto add = [&](Vec2 offset, float factor) {
        moving.push_back({static_cast<int>(resting.size() + moving.size()), offset, factor});
        Input::I().FeedPress(moving.back().id, moving.back().At(pointer));
    };
    for (int i = 0; i < keys.sideBySide; ++i)
        add({i * fingerGap * Screen::I().PixelsPerUnit(), 0}, 1);
    if (keys.mirrorsScreen || keys.mirrorsHere)
        add(keys.mirrorsHere ? mirrorPoint * 2 : Screen::I().pixelSize, -1);
}

void MouseFingers::Move(Vec2 screenPixel) {
    pointer = screenPixel;
    // A hovering mouse must not drag the finger of a touch screen or of a script.
    if (moving.empty() && Input::I().Touches().empty())
        Input::I().FeedMove(0, pointer);
    for (const Finger& finger : moving)
        Input::I().FeedMove(finger.id, finger.At(pointer));
}

void MouseFingers::Release(Vec2 screenPixel) {
    pointer = screenPixel;
    for (const Finger& finger : std::exchange(moving, {}))
        if (keys.leavesFingers)
            resting.push_back({finger.id, finger.At(pointer), 0});
        else
            Input::I().FeedRelease(finger.id, finger.At(pointer));
}

} // namespace vistrel
