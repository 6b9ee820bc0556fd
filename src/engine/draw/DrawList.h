#pragma once

#include "engine/draw/Sprite.h"

#include <array>
#include <span>

namespace vistrel {

struct Vertex {
    Vec2 position;
    Vec2 uv; // 0 to 1, y down
    Color color;
};

enum class Blend { Normal, Add };

// Everything of one frame as triangles in screen pixels, in as few batches as the order allows. Graphics add to it in
// their own local units; the walk over the scene has set the transform, the fade and the clip for them.
class DrawList {
public:
    struct Material {
        const Texture* texture = nullptr; // none: plain colour
        Blend blend = Blend::Normal;
        bool grey = false;

        bool operator==(const Material&) const = default;
    };

    // `uv.min` belongs to the top left corner.
    void AddQuad(const Material& material, const Rect& local, const Rect& uv, Color color);
    void AddMesh(const Material& material, std::span<const Vertex> vertices, std::span<const int> indices);

    // How many screen pixels one local unit covers: text picks its glyph size by it.
    float PixelsPerUnit() const;
    // From local units to screen pixels, counted from the bottom left.
    const Affine& Transform() const { return transform; }

    // For the walk over the scene

    void Reset(Vec2 screenPixelSize);
    void Place(const Affine& localToPixel, float newAlpha) {
        transform = localToPixel;
        alpha = newAlpha;
    }
    const Rect& Clip() const { return clip; }
    void SetClip(const Rect& pixels);
    bool IsClippedAway() const { return clip.min.x >= clip.max.x; }

    // What is masked goes on a layer, which is cut by one shape after another and then laid on the screen.
    enum class Step : uint8_t { Triangles, BeginLayer, BeginShape, CutByShape, EndLayer };
    void AddStep(Step step);

    // For the renderer

    struct ScreenVertex {
        Vec2 pixel; // from the top left
        Vec2 uv;
        std::array<uint8_t, 4> premultiplied;
    };
    struct Batch {
        Step step = Step::Triangles;
        bool grey = false;
        const Texture* texture = nullptr;
        Rect clip; // whole pixels, from the bottom left
        int firstVertex = 0;
        int vertexCount = 0;
        int firstIndex = 0; // indices count from the batch's first vertex
        int indexCount = 0;
    };

    Vec2 PixelSize() const { return pixelSize; }
    const std::vector<Batch>& Batches() const { return batches; }
    const std::vector<ScreenVertex>& Vertices() const { return screenVertices; }
    const std::vector<int>& Indices() const { return screenIndices; }

private:
    Vec2 FromTopLeft(Vec2 pixel) const;
    Batch& BatchFor(const Material& material);

    Vec2 pixelSize;
    Affine transform;
    float alpha = 1;
    Rect clip;
    std::vector<Batch> batches;
    std::vector<ScreenVertex> screenVertices;
    std::vector<int> screenIndices;
};

} // namespace vistrel
