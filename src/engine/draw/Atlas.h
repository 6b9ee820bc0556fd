#pragma once

#include "engine/draw/Sprite.h"

namespace vistrel {

// Sprites that share a few large textures, as the content builder packs them.
class Atlas {
public:
    explicit Atlas(std::vector<SpritePtr> sprites);

    // By resource path, such as "ui"; read once. Null when there is none, or it is broken, which is logged.
    static std::shared_ptr<const Atlas> Load(std::string_view path);
    // Decodes its pages on a worker, so that a later Load stalls no frame.
    static void Preload(const std::string& path);
    // A picture file, past the cache of Sprite::Load, which would keep it for good. Null when there is none.
    static SpritePtr ReadPicture(std::string_view path);
    // From now on, all three ways to load answer at once and leave the decoding of a large picture to a worker, so it
    // appears a few frames later.
    static void DecodeInBackground();

    // Null when there is none.
    SpritePtr Find(std::string_view name) const;
    int Count() const { return static_cast<int>(sprites.size()); }
    // Sorted by name.
    const std::vector<SpritePtr>& All() const { return sprites; }

private:
    std::vector<SpritePtr> sprites;
};
using AtlasPtr = std::shared_ptr<const Atlas>;

} // namespace vistrel
