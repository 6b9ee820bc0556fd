#pragma once

#include "engine/base/Math.h"
#include "engine/data/Json.h"

#include <memory>
#include <vector>

namespace vistrel {

// A picture in memory: RGBA, straight alpha, top row first.
struct Pixels {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> rgba;

    // PNG or JPEG; any thread may call. None, with the reason in `error`, when it is broken or absurdly large.
    static std::optional<Pixels> Decode(std::string_view bytes, std::string* error = nullptr);
    std::string EncodePng() const;

    // From the top left corner.
    Color At(int x, int y) const;
};

struct UploadedTexture;

// A picture that can be drawn. It reaches the graphics card when it is first drawn, so that making one needs no screen.
class Texture {
public:
    explicit Texture(Pixels pixels, std::string name = {});
    // One whose pixels are still being decoded. It draws nothing until Fill brings them, in this size.
    Texture(Vec2 size, std::string name) : name(std::move(name)), size(size) {}
    Texture(const Texture&) = delete;

    const std::string& Name() const { return name; }
    int Width() const { return static_cast<int>(size.x); }
    int Height() const { return static_cast<int>(size.y); }
    Vec2 Size() const { return size; }
    // Empty once it has been drawn: only the graphics card keeps a copy.
    const Pixels& Source() const { return pixels; }
    void Fill(Pixels decoded) { pixels = std::move(decoded); }
    // Replaces a part, whose top left corner is at x, y: how the glyph atlas grows.
    void Update(int x, int y, const Pixels& part);

private:
    friend class Renderer;

    struct Patch {
        int x;
        int y;
        Pixels pixels;
    };

    std::string name;
    Vec2 size;
    // Until the upload, which takes them; from then on changes wait as patches.
    mutable Pixels pixels;
    mutable std::vector<Patch> patches;
    mutable std::shared_ptr<UploadedTexture> uploaded;
    bool changes = false;
};
using TexturePtr = std::shared_ptr<Texture>;

struct Sprite;
using SpritePtr = std::shared_ptr<const Sprite>;

// A named part of a texture. Whoever shows one shares it, so nothing can be unloaded from under a picture.
struct Sprite {
    std::string name;
    TexturePtr texture;
    Rect area;     // in the texture's pixels, y down
    Insets border; // the edges that a nine-slice does not stretch

    Vec2 Size() const { return area.Size(); }
    // The area as fractions of the texture.
    Rect Uv() const {
        const Vec2 texel{1 / texture->Size().x, 1 / texture->Size().y};
        return {area.min * texel, area.max * texel};
    }

    // All of a texture, under its name.
    static SpritePtr Whole(TexturePtr texture);
    // By the atlas's resource path and the name in it, such as "ui/star", or by the path of a picture file.
    // Null when there is none.
    static SpritePtr Load(std::string_view path);
};

// Templates name a sprite by its path.
bool ReadJson(const Json& json, SpritePtr& sprite);

} // namespace vistrel
