#pragma once

#include "engine/draw/Sprite.h"

#include <iosfwd>

namespace vistrel {

enum class ImageTypes { BMP, JPEG, PNG, WEBP, Unknown };

// The type and size of a picture, read from its first bytes without decoding it; and the way from bytes to a sprite.
class ImageHeader {
public:
    // PNG or JPEG. Null, and logged, when the bytes are no picture.
    static SpritePtr Parser2Sprite(std::string_view bytes, std::string name);
    static SpritePtr Parser2Sprite(std::string_view bytes, std::vector<TexturePtr>& textures, std::string name);
    // The same for what a worker has decoded.
    static SpritePtr Parser2Sprite(std::optional<Pixels> decoded, std::string name);

    ImageTypes Type = ImageTypes::Unknown;
    int Width = 0;
    int Height = 0;

    // Spares: nothing in the game calls these.
    static ImageHeader ParserImage(std::string_view bytes);
    static TexturePtr Parser2Texture(std::string_view bytes, std::string name);
    std::string ToString() const;
    // Reads no further than it must.
    static ImageHeader ParserImage(std::istream& stream);
    // Throws when the file cannot be opened.
    static ImageHeader ParserImageFile(const std::string& path);

private:
    size_t offset = 0; // where the scan goes on

    // For the spares.
    void CheckTypes(std::string_view bytes);
    // Each is true when more bytes would change nothing.
    bool ReadInfo(std::string_view bytes);
    bool ReadBmpInfo(std::string_view bytes);
    bool ReadJpegInfo(std::string_view bytes);
    bool ReadPngInfo(std::string_view bytes);
    bool ReadWebpInfo(std::string_view bytes);
};

} // namespace vistrel
