#include "engine/draw/Sprite.h"

#include "engine/base/Log.h"

#include <cstring>

namespace vistrel {

Texture::Texture(Pixels source, std::string name) : name(std::move(name)), pixels(std::move(source)) {
    if (pixels.width <= 0 || pixels.height <= 0 || pixels.rgba.size() != size_t{4} * pixels.width * pixels.height)
        pixels = {1, 1, {0, 0, 0, 0}};
    size = {static_cast<float>(pixels.width), static_cast<float>(pixels.height)};
}

void Texture::Update(int x, int y, const Pixels& part) {
    if (x < 0 || y < 0 || part.width > Width() - x || part.height > Height() - y) {
        Log::Error("texture \"", name, "\" has no room for ", part.width, " x ", part.height, " at ", x, ", ", y);
        return;
    }
    if (part.rgba.empty())
        return;
    changes = true;
    if (uploaded) {
        // A video that nobody sees goes on, and its pictures would fill the memory.
        std::erase_if(patches, [&](const Patch& old) {
            return old.x >= x && old.y >= y && old.x + old.pixels.width <= x + part.width &&
                   old.y + old.pixels.height <= y + part.height;
        });
        patches.push_back({x, y, part});
        return;
    }
    const size_t rowSize = size_t{4} * part.width;
    for (int row = 0; row < part.height; ++row)
        std::memcpy(&pixels.rgba[size_t{4} * ((y + row) * pixels.width + x)], &part.rgba[row * rowSize], rowSize);
}

SpritePtr Sprite::Whole(TexturePtr texture) {
    if (!texture)
        return nullptr;
    return std::make_shared<Sprite>(texture->Name(), texture, Rect{{}, texture->Size()});
}

bool ReadJson(const Json& json, SpritePtr& sprite) {
    SpritePtr found = Sprite::Load(json.AsString());
    if (!found && json != Json(""))
        return false;
    sprite = std::move(found);
    return true;
}

} // namespace vistrel
