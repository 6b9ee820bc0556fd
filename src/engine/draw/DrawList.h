#pragma once

#include "engine/draw/Sprite.h"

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
};

} // namespace vistrel
