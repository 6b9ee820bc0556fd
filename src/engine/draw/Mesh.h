#pragma once

#include "engine/draw/DrawList.h"

namespace vistrel {

// A rectangle with round corners, as a ring of points that can be moved in or out evenly: two such rings a pixel apart
// make a smooth edge.
class RoundedOutline {
public:
    // A radius too large for the rectangle makes a pill or a circle.
    RoundedOutline(const Rect& rect, float radius, float pixelsPerUnit);

    // Anticlockwise; as many for any distance.
    std::vector<Vec2> Points(float outwards) const;

private:
    Rect rect;
    float radius;
    int stepsPerCorner;
};

// Triangles being put together for DrawList::AddMesh.
struct Mesh {
    std::vector<Vertex> vertices;
    std::vector<int> indices;

    // Each returns the index of its first vertex.
    int AddPoints(std::span<const Vec2> points, Color color);
    // The points must all be in sight of the first.
    int AddFan(std::span<const Vec2> points, Color color);
    // Fills the band between two closed rings of `count` vertices each.
    void JoinRings(int firstRing, int secondRing, int count);
};

} // namespace vistrel
