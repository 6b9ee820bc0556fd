#include "engine/ui/SpriteEffects.h"

#include "engine/base/Time.h"
#include "engine/draw/DrawList.h"

namespace vistrel {
namespace {

// `share` runs from (0, 0) at the sprite's bottom left corner to (1, 1).
Vertex VertexAt(const SpriteRenderer& renderer, Vec2 share, Color color) {
    const Rect local = renderer.LocalRect();
    const Rect uv = renderer.sprite->Uv();
    return {local.min + local.Size() * share, uv.min + uv.Size() * Vec2{share.x, 1 - share.y}, color};
}

} // namespace

void LightSweep::Update() {
    phase += speed * Time::Delta();
    phase -= std::floor(phase);
    sortingOrder = GetNode().Get<SpriteRenderer>()->sortingOrder;
}

// The sprite is added to itself through a grid whose corners are lit by their distance from the band.
void LightSweep::Draw(DrawList& list) {
    constexpr int cells = 16;
    constexpr float halfWidth = 0.18f, slant = 0.3f, brightness = 0.7f;
    const SpriteRenderer& lit = *GetNode().Get<SpriteRenderer>();
    if (!lit.sprite)
        return;
    const float band = Lerp(-halfWidth, 1 + slant + halfWidth, phase);
    std::vector<Vertex> vertices;
    std::vector<int> indices;
    for (int y = 0; y <= cells; ++y)
        for (int x = 0; x <= cells; ++x) {
            const Vec2 share = Vec2{static_cast<float>(x), static_cast<float>(y)} / cells;
            const float light = Clamp01(1 - std::abs(share.x + slant * (1 - share.y) - band) / halfWidth);
            vertices.push_back(VertexAt(lit, share, color.WithAlpha(light * brightness * lit.color.a)));
            if (const int i = y * (cells + 1) + x; x < cells && y < cells)
                indices.insert(indices.end(), {i, i + 1, i + cells + 1, i + 1, i + cells + 2, i + cells + 1});
        }
    list.AddMesh({lit.sprite->texture.get(), Blend::Add}, vertices, indices);
}

// A fan in steps of an eighth of a turn, which meets every corner.
void RadialSprite::Draw(DrawList& list) {
    if (angle >= 360)
        return SpriteRenderer::Draw(list);
    if (!sprite || !(angle > 0))
        return;
    const Vec2 middle{0.5f, 0.5f};
    std::vector<Vertex> vertices{VertexAt(*this, middle, color)};
    std::vector<int> indices;
    for (int eighth = 0; (eighth - 1) * 45 < angle; ++eighth) {
        const float radians = Radians(std::min(eighth * 45.f, angle));
        const Vec2 ray{std::sin(radians), std::cos(radians)};
        vertices.push_back(VertexAt(*this, middle + ray / (2 * std::max(std::abs(ray.x), std::abs(ray.y))), color));
        if (eighth > 0)
            indices.insert(indices.end(), {0, eighth, eighth + 1});
    }
    list.AddMesh({sprite->texture.get(), additive ? Blend::Add : Blend::Normal, grey}, vertices, indices);
}

} // namespace vistrel
