#pragma once

#include "engine/draw/Sprite.h"

#include <span>
#include <string_view>

namespace vistrel {

// The first of that name; null when there is none.
inline SpritePtr FindSprite(std::span<const SpritePtr> sprites, std::string_view name) {
    const auto found = std::ranges::find(sprites, name, &Sprite::name);
    return found == sprites.end() ? nullptr : *found;
}

// What a target bar shows for that sprite: the level's "NAME-d" if it has one, else the sprite itself.
inline SpritePtr IconOf(std::span<const SpritePtr> sprites, const SpritePtr& sprite) {
    const SpritePtr icon = FindSprite(sprites, sprite->name + "-d");
    return icon ? icon : sprite;
}

} // namespace vistrel
