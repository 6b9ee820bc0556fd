#include "modes/scenes/engine/Eyelids.h"

#include "engine/base/Time.h"
#include "engine/draw/DrawList.h"

namespace vistrel::scenes {
namespace {

const Curve blinkCurve{{{0, 1}, {0.45f, 0.3f}, {0.6f, 0.38f}, {1, 0}}};
const Curve blinkUpCurve{{{0, 0}, {0.35f, 0.18f}, {0.5f, 0.12f}, {1, 1}}};
constexpr float openingBefore = 2;
constexpr float openingAfter = 3;

constexpr int columns = 24;
constexpr float eyeWidth = 1.6f;  // in widths of the rectangle
constexpr float eyeHeight = 0.9f; // in its heights, at an opening of 1
constexpr float softShare = 0.3f; // of the gap, over which a lid fades out

} // namespace

void Eyelids::Blink(Vec3 seconds) {
    blink.Stop();
    SetNodeActive(true);
    blink = StartRoutine(Play(seconds));
}

Routine Eyelids::Play(Vec3 seconds) {
    const auto progress = [closing = seconds.x](float time) { return closing > 0 ? time / closing : 1; };
    for (float time = 0; time < seconds.x; time += Time::Delta()) {
        opening = blinkCurve.Evaluate(progress(time)) * openingBefore;
        co_await NextFrame{};
    }
    opening = 0;
    co_await Seconds{seconds.y};
    // They open at the pace at which they closed.
    for (float time = 0; time < seconds.z; time += Time::Delta()) {
        opening = blinkUpCurve.Evaluate(progress(time)) * openingAfter;
        co_await NextFrame{};
    }
    SetNodeActive(false);
}

void Eyelids::Draw(DrawList& list) {
    const Rect rect = LocalRect();
    const Vec2 half = rect.Size() / 2;
    std::vector<Vertex> vertices;
    std::vector<int> indices;
    for (const float side : {-1.f, 1.f})
        for (int column = 0; column <= columns; ++column) {
            const float x = 2.f * column / columns - 1;
            const float gap = opening * eyeHeight * std::sqrt(1 - x * x / (eyeWidth * eyeWidth));
            const auto add = [&](float y, Color tint) {
                vertices.push_back({rect.Center() + half * Vec2{x, side * y}, {}, tint});
            };
            const int first = static_cast<int>(vertices.size());
            add(gap * (1 - softShare), color.WithAlpha(0));
            add(gap, color);
            add(std::max(gap, 1.f), color);
            if (column > 0)
                for (const int i : {first, first + 1})
                    indices.insert(indices.end(), {i - 3, i, i + 1, i - 3, i + 1, i - 2});
        }
    list.AddMesh({}, vertices, indices);
}

} // namespace vistrel::scenes
