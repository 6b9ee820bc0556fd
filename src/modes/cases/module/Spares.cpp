#include "modes/cases/module/Spares.h"

#include "engine/draw/DrawList.h"

#include <numbers>

namespace vistrel::cases {

std::vector<Vec2> CircleView::CreatePoints() const {
    std::vector<Vec2> points;
    for (int index = 0; segments > 0 && index <= segments; ++index) {
        const float angle = 2 * std::numbers::pi_v<float> * index / segments;
        points.push_back({std::sin(angle) * xradius, std::cos(angle) * yradius});
    }
    return points;
}

void CircleView::Draw(DrawList& list) {
    std::vector<Vertex> vertices;
    std::vector<int> indices;
    for (const Vec2 point : CreatePoints()) {
        if (const int next = static_cast<int>(vertices.size()); next > 0)
            indices.insert(indices.end(), {next - 2, next - 1, next, next - 1, next + 1, next});
        const Vec2 outward = point * (lineWidth / 2 / std::max(point.Length(), 1e-3f));
        vertices.push_back({.position = point - outward, .color = color});
        vertices.push_back({.position = point + outward, .color = color});
    }
    list.AddMesh({}, vertices, indices);
}

} // namespace vistrel::cases
