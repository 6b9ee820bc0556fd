#include "engine/draw/DrawList.h"

namespace vistrel {
namespace {

// Light that is added is light that hides nothing, so with premultiplied colours both blends share a batch.
std::array<uint8_t, 4> Premultiply(Color color, float fade, Blend blend) {
    const float opacity = Clamp01(color.a * fade) * 255;
    const auto byte = [opacity](float channel) { return static_cast<uint8_t>(Clamp01(channel) * opacity + 0.5f); };
    return {byte(color.r), byte(color.g), byte(color.b), byte(blend == Blend::Add ? 0 : 1)};
}

Vec2 ClampUv(Vec2 uv) {
    return {Clamp01(uv.x), Clamp01(uv.y)};
}

} // namespace

void DrawList::Reset(Vec2 screenPixelSize) {
    pixelSize = screenPixelSize;
    clip = {{}, pixelSize};
    Place({}, 1);
    batches.clear();
    screenVertices.clear();
    screenIndices.clear();
}

void DrawList::SetClip(const Rect& pixels) {
    const Rect visible = pixels.Intersection({{}, pixelSize});
    clip = {{std::round(visible.min.x), std::round(visible.min.y)},
            {std::round(visible.max.x), std::round(visible.max.y)}};
    // Nothing overlaps this one.
    if (!(clip.min.x < clip.max.x && clip.min.y < clip.max.y))
        clip = {{INFINITY, INFINITY}, {-INFINITY, -INFINITY}};
}

void DrawList::AddStep(Step step) {
    batches.push_back({.step = step, .clip = clip});
}

float DrawList::PixelsPerUnit() const {
    return std::max(transform.xAxis.Length(), transform.yAxis.Length());
}

// An edge through the middle of a row of pixels would belong to the row above in a window and below in a texture, since
// OpenGL has only one of them upside down.
Vec2 DrawList::FromTopLeft(Vec2 pixel) const {
    constexpr float besideTheMiddle = 1 / 128.f;
    return {pixel.x, pixelSize.y - pixel.y - besideTheMiddle};
}

DrawList::Batch& DrawList::BatchFor(const Material& material) {
    if (!batches.empty())
        if (Batch& last = batches.back(); last.texture == material.texture && last.grey == material.grey &&
                                          last.clip == clip && last.step == Step::Triangles)
            return last;
    return batches.emplace_back(Batch{.grey = material.grey,
                                      .texture = material.texture,
                                      .clip = clip,
                                      .firstVertex = static_cast<int>(screenVertices.size()),
                                      .firstIndex = static_cast<int>(screenIndices.size())});
}

void DrawList::AddQuad(const Material& material, const Rect& local, const Rect& uv, Color color) {
    const Vec2 center = transform.Point(local.Center());
    const Vec2 right = transform.xAxis * (local.Size().x / 2);
    const Vec2 up = transform.yAxis * (local.Size().y / 2);
    const Vec2 reach{std::abs(right.x) + std::abs(up.x), std::abs(right.y) + std::abs(up.y)};
    if (color.a <= 0 || !clip.Overlaps({center - reach, center + reach}))
        return;

    Batch& batch = BatchFor(material);
    const auto premultiplied = Premultiply(color, alpha, material.blend);
    // Each corner is transformed by itself, so that quads which share one leave no crack.
    const auto corner = [&](Vec2 position, Vec2 cornerUv) {
        return ScreenVertex{FromTopLeft(transform.Point(position)), cornerUv, premultiplied};
    };
    const Vec2 uvMin = ClampUv(uv.min);
    const Vec2 uvMax = ClampUv(uv.max);
    screenVertices.insert(screenVertices.end(),
                          {corner({local.min.x, local.max.y}, uvMin), corner(local.max, {uvMax.x, uvMin.y}),
                           corner({local.max.x, local.min.y}, uvMax), corner(local.min, {uvMin.x, uvMax.y})});
    const int first = batch.vertexCount;
    screenIndices.insert(screenIndices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    batch.vertexCount += 4;
    batch.indexCount += 6;
}

void DrawList::AddMesh(const Material& material, std::span<const Vertex> vertices, std::span<const int> indices) {
    Rect bounds{{INFINITY, INFINITY}, {-INFINITY, -INFINITY}};
    for (const Vertex& vertex : vertices)
        bounds = {{std::min(bounds.min.x, vertex.position.x), std::min(bounds.min.y, vertex.position.y)},
                  {std::max(bounds.max.x, vertex.position.x), std::max(bounds.max.y, vertex.position.y)}};
    if (indices.empty() || !clip.Overlaps(transform.Bounds(bounds)))
        return;

    Batch& batch = BatchFor(material);
    for (const Vertex& vertex : vertices)
        screenVertices.push_back({FromTopLeft(transform.Point(vertex.position)), ClampUv(vertex.uv),
                                  Premultiply(vertex.color, alpha, material.blend)});
    for (const int index : indices)
        screenIndices.push_back(batch.vertexCount + index);
    batch.vertexCount += static_cast<int>(vertices.size());
    batch.indexCount += static_cast<int>(indices.size());
}

} // namespace vistrel
