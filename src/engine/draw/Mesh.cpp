/*
 * Turns outlines with round corners into triangles: RoundedOutline yields rings of points, which
 * Mesh fills as a fan or joins in pairs as a band. Rings from one outline have equal counts and
 * matching angles at any distance, so point i of one faces point i of the other, as JoinRings
 * needs.
 */
#include "engine/draw/Mesh.h"

namespace vistrel {

RoundedOutline::RoundedOutline(const Rect& rect, float wantedRadius, float pixelsPerUnit)
    : rect(rect), radius(std::max(0.f, std::min({wantedRadius, rect.Size().x / 2, rect.Size().y / 2}))) {
    // So many chords stray about a tenth of a pixel from their arc.
    constexpr float mostSteps = 48;
    // A radius of 16 pixels gives 2 + 1.7 * 4 = 8.8, so 8 steps. The 2 keeps Points from dividing
    // by zero at radius 0.
    stepsPerCorner = static_cast<int>(std::min(mostSteps, 2 + 1.7f * std::sqrt(radius * pixelsPerUnit)));
}

std::vector<Vec2> RoundedOutline::Points(float outwards) const {
    constexpr Vec2 cornerSigns[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
    const float movedRadius = std::max(0.f, radius + outwards);
    // Until the radius is used up this equals side / 2 - radius, so the arc centres stand still.
    // Further in, the corners themselves move: side 20, radius 4, outwards -6 gives 10 - 6 - 0 =
    // 4.
    const auto toCorner = [&](float side) { return std::max(0.f, side / 2 + outwards - movedRadius); };
    const Vec2 cornerOffset{toCorner(rect.Size().x), toCorner(rect.Size().y)};

    std::vector<Vec2> points;
    points.reserve(4 * (stepsPerCorner + 1));
    for (int corner = 0; corner < 4; ++corner)
        for (int step = 0; step <= stepsPerCorner; ++step) {
            const float angle = (corner + static_cast<float>(step) / stepsPerCorner) * (Pi / 2);
            points.push_back(rect.Center() + cornerOffset * cornerSigns[corner] +
                             Vec2{std::cos(angle), std::sin(angle)} * movedRadius);
        }
    return points;
}

int Mesh::AddPoints(std::span<const Vec2> points, Color color) {
    const int first = static_cast<int>(vertices.size());
    for (const Vec2 point : points)
        vertices.push_back({point, {}, color});
    return first;
}

int Mesh::AddFan(std::span<const Vec2> points, Color color) {
    const int first = AddPoints(points, color);
    for (int i = 2; i < std::ssize(points); ++i)
        indices.insert(indices.end(), {first, first + i - 1, first + i});
    return first;
}

void Mesh::JoinRings(int firstRing, int secondRing, int count) {
    for (int i = 0; i < count; ++i) {
        // Closes the ring: with 4 points, 3 is followed by 0.
        const int next = (i + 1) % count;
        indices.insert(indices.end(), {firstRing + i, firstRing + next, secondRing + next, firstRing + i,
                                       secondRing + next, secondRing + i});
    }
}

} // namespace vistrel
