/*
 * Turns progress from 0 to 1 into eased values, curve values and places along a path. The free
 * Evaluate derives Out and InOut eases from In functions by mirroring them, and Curve::Evaluate
 * draws a cubic between two neighbouring points. Path samples its line once, in the constructor,
 * into points and their distances from the start, so that At and WaypointsReached need just a
 * binary search.
 */
#include "engine/motion/Ease.h"

namespace vistrel {
namespace {

float BounceOut(float t) {
    constexpr float gravity = 7.5625f;
    constexpr float span = 2.75f;
    // A hop is a parabola with its low point at top / span. As 7.5625 is 2.75 squared,
    // neighbouring hops meet at 1: at t = 1 / span the first gives 1 + 1 - 1 and the second 0.25 +
    // 1 - 0.25.
    const auto hop = [&](float top, float height) {
        return gravity * (t - top / span) * (t - top / span) + 1 - height;
    };
    return t < 1 / span      ? hop(0, 1)
           : t < 2 / span    ? hop(1.5f, 1 / 4.f)
           : t < 2.5f / span ? hop(2.25f, 1 / 16.f)
                             : hop(2.625f, 1 / 64.f);
}

float Quad(float t) {
    return t * t;
}

// The In form of each family, in the order of the numbers; Out and InOut are its mirror images.
constexpr float (*families[])(float) = {
    [](float t) { return 1 - std::cos(t * Pi / 2); },
    Quad,
    [](float t) { return t * t * t; },
    [](float t) { return t * t * t * t; },
    [](float t) { return t * t * t * t * t; },
    [](float t) { return std::exp2(10 * (t - 1)); },
    [](float t) { return 1 - std::sqrt(1 - t * t); },
    [](float t) { return std::exp2(10 * (t - 1)) * std::cos((t - 1) * 2 * Pi / 0.3f); },
    [](float t) { return t * t * (2.70158f * t - 1.70158f); },
    [](float t) { return 1 - BounceOut(1 - t); },
};

float Mirrored(float (*in)(float), int form, float t) {
    if (form == 0)
        return in(t);
    if (form == 1)
        return 1 - in(1 - t);
    // InOut runs the In form at double speed up to one half and its mirror image from there: Quad
    // gives 0.125 at 0.25 and 0.875 at 0.75.
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

Vec2 CatmullRom(Vec2 before, Vec2 from, Vec2 to, Vec2 after, float t) {
    return (from * 2 + (to - before) * t + (before * 2 - from * 5 + to * 4 - after) * (t * t) +
            (from * 3 - before - to * 3 + after) * (t * t * t)) /
           2;
}

} // namespace

float Evaluate(Ease ease, float t) {
    // The ends are answered here because some families miss them: InExpo would give 2^-10 at 0.
    if (t <= 0 || t >= 1 || ease == Ease::Linear || ease == Ease::Flash)
        return Clamp01(t);
    // A single flash is a plain ramp with a soft start or end.
    if (ease >= Ease::InFlash && ease <= Ease::InOutFlash)
        return Mirrored(Quad, static_cast<int>(ease) - static_cast<int>(Ease::InFlash), t);
    if (ease < Ease::InSine || ease > Ease::InOutBounce)
        ease = Ease::OutQuad;
    // OutCubic comes 7 places after InSine: 7 / 3 = 2 picks the cubic family and 7 % 3 = 1 its Out
    // form.
    const int index = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    return Mirrored(families[index / 3], index % 3, t);
}

float Curve::Evaluate(float t) const {
    if (points.empty())
        return t;
    const size_t next = std::ranges::upper_bound(points, t, {}, &Vec2::x) - points.begin();
    if (next == 0 || next == points.size())
        return next == 0 ? points.front().y : points.back().y;

    const auto slope = [&](size_t i) { return (points[i + 1].y - points[i].y) / (points[i + 1].x - points[i].x); };
    const auto tangent = [&](size_t i) {
        if (i == 0 || i + 1 == points.size())
            return slope(i == 0 ? 0 : i - 1);
        const float product = slope(i - 1) * slope(i);
        // The harmonic mean of both slopes, 1.5 for 1 and 3, leans to the flatter one. Where they
        // differ in sign or one is flat the tangent is 0, which keeps the curve from overshooting
        // a peak.
        return product > 0 ? 2 * product / (slope(i - 1) + slope(i)) : 0;
    };
    const Vec2 from = points[next - 1];
    const Vec2 to = points[next];
    const float width = to.x - from.x;
    const float u = (t - from.x) / width;
    return Lerp(from.y, to.y, u * u * (3 - 2 * u)) +
           width * u * (1 - u) * ((1 - u) * tangent(next - 1) - u * tangent(next));
}

Path::Path(std::vector<Vec2> waypoints, PathType type, bool closed)
    : stepsPerWaypoint(type == PathType::CatmullRom ? 10 : 1) {
    if (waypoints.empty())
        waypoints.emplace_back();
    if (closed && waypoints.size() > 1 && waypoints.front() == waypoints.back())
        waypoints.pop_back();
    const int count = static_cast<int>(waypoints.size());
    // CatmullRom asks for a neighbour on both sides; beyond the ends a closed path wraps round and
    // an open one repeats its end point.
    const auto waypoint = [&](int i) { return waypoints[closed ? (i + count) % count : std::clamp(i, 0, count - 1)]; };

    points.push_back(waypoints.front());
    distances.push_back(0);
    for (int i = 0; i < (closed ? count : count - 1); ++i)
        for (int step = 1; step <= stepsPerWaypoint; ++step) {
            const Vec2 point = step == stepsPerWaypoint ? waypoint(i + 1)
                                                        : CatmullRom(waypoint(i - 1), waypoint(i), waypoint(i + 1),
                                                                     waypoint(i + 2), float(step) / stepsPerWaypoint);
            distances.push_back(distances.back() + (point - points.back()).Length());
            points.push_back(point);
        }
}

Vec2 Path::At(float t) const {
    const float distance = Clamp01(t) * distances.back();
    // The first distance strictly greater, so stretches of no length are passed over and the
    // divisor below is above 0.
    const size_t next = std::ranges::upper_bound(distances, distance) - distances.begin();
    if (next == points.size())
        return points.back();
    return Lerp(points[next - 1], points[next],
                (distance - distances[next - 1]) / (distances[next] - distances[next - 1]));
}

int Path::WaypointsReached(float t) const {
    const auto next = std::ranges::upper_bound(distances, Clamp01(t) * distances.back());
    // With 10 samples to a waypoint, sample 25 lies past waypoint 2.
    return static_cast<int>(next - distances.begin() - 1) / stepsPerWaypoint;
}

} // namespace vistrel
