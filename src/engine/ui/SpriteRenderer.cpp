#include "engine/ui/SpriteRenderer.h"

#include "engine/draw/DrawList.h"

namespace vistrel {

Rect SpriteRenderer::LocalRect() const {
    const Vec2 size = sprite && pixelsPerUnit > 0 ? sprite->Size() / pixelsPerUnit : Vec2{};
    const Vec2 min = -GetNode().Pivot() * size;
    return {min, min + size};
}

void SpriteRenderer::Draw(DrawList& list) {
    if (sprite)
        list.AddQuad({sprite->texture.get(), additive ? Blend::Add : Blend::Normal, grey}, LocalRect(), sprite->Uv(),
                     color);
}

} // namespace vistrel
