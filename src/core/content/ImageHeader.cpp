/*
 * Finds the type and pixel size of a picture from its leading bytes and, on a separate path, turns
 * whole pictures into sprites or textures. For the size, CheckTypes sets Type from the signature
 * and ReadInfo then passes the bytes to the reader for that type, so CheckTypes has to run first.
 * Each reader fills Width and Height; those for JPEG and PNG also move offset, the place their
 * scan has reached. The sprite path uses none of these fields: it decodes, and a failed decode
 * ends as a logged null.
 */
#include "core/content/ImageHeader.h"

#include "engine/base/Log.h"

#include <fstream>

namespace vistrel {
namespace {

constexpr std::streamsize chunkSize = 1024;
// A shorter read ends the stream loop. Eight bytes are also the whole PNG signature.
constexpr std::streamsize shortestChunk = 8;

// The first byte weighs most: 01 02 gives 0x0102, which is 258. The loop variable is unsigned
// because a signed char would turn FF into a negative number and spoil the higher bits.
uint32_t BigEndian(std::string_view bytes, size_t at, size_t count) {
    uint32_t value = 0;
    for (const unsigned char byte : bytes.substr(at, count))
        value = value << 8 | byte;
    return value;
}

// Goes from the last byte to the first, so 01 02 gives 0x0201, which is 513. The index is not
// checked here; the callers compare the size first.
uint32_t LittleEndian(std::string_view bytes, size_t at, size_t count) {
    uint32_t value = 0;
    for (size_t i = count; i-- > 0;)
        value = value << 8 | static_cast<unsigned char>(bytes[at + i]);
    return value;
}

TexturePtr ToTexture(std::optional<Pixels> decoded, std::string name) {
    // The name is moved only when there are pixels, so the error line can still print it.
    if (decoded)
        return std::make_shared<Texture>(std::move(*decoded), std::move(name));
    Log::Error("Vexel:Parser2Texture: LoadImage failed. Invalid image data. (", name, ")");
    return nullptr;
}

} // namespace

SpritePtr ImageHeader::Parser2Sprite(std::string_view bytes, std::string name) {
    return Parser2Sprite(Pixels::Decode(bytes), std::move(name));
}

SpritePtr ImageHeader::Parser2Sprite(std::string_view bytes, std::vector<TexturePtr>& textures, std::string name) {
    SpritePtr sprite = Parser2Sprite(bytes, std::move(name));
    // A failed decode adds no entry, so the list gets no null from here.
    if (sprite)
        textures.push_back(sprite->texture);
    return sprite;
}

SpritePtr ImageHeader::Parser2Sprite(std::optional<Pixels> decoded, std::string name) {
    TexturePtr texture = ToTexture(std::move(decoded), std::move(name));
    return texture ? Sprite::Whole(std::move(texture)) : nullptr;
}

// Spares: nothing in the game calls these.
ImageHeader ImageHeader::ParserImage(std::string_view bytes) {
    ImageHeader header;
    header.CheckTypes(bytes);
    header.ReadInfo(bytes);
    return header;
}

ImageHeader ImageHeader::ParserImage(std::istream& stream) {
    ImageHeader header;
    char chunk[chunkSize];
    // The count decides, not the state of the stream, because a short last read sets the fail bit
    // but still delivers bytes. A file of 1500 bytes gives 1024, then 476, then 0, which ends the
    // loop.
    while (stream.read(chunk, chunkSize), stream.gcount() >= shortestChunk) {
        const std::string_view bytes(chunk, stream.gcount());
        if (header.Type == ImageTypes::Unknown)
            header.CheckTypes(bytes);
        if (header.ReadInfo(bytes))
            break;
        // The offset counts within one chunk, so the next chunk is scanned from its own start.
        header.offset = 0;
    }
    return header;
}

ImageHeader ImageHeader::ParserImageFile(const std::string& path) {
    if (path.empty())
        throw std::invalid_argument("File path must be non-null");
    std::ifstream file(path, std::ios::binary);
    if (!file)
        throw std::runtime_error("Cannot open " + path);
    return ParserImage(file);
}

void ImageHeader::CheckTypes(std::string_view bytes) {
    if (bytes.starts_with("\xFF\xD8"))
        Type = ImageTypes::JPEG;
    else if (bytes.starts_with("\x89PNG\r\n\x1A\n"))
        Type = ImageTypes::PNG;
    else if (bytes.starts_with("BM"))
        Type = ImageTypes::BMP;
    else if (bytes.size() >= 12 && bytes.starts_with("RIFF") && bytes.substr(8, 4) == "WEBP")
        Type = ImageTypes::WEBP;
}

bool ImageHeader::ReadInfo(std::string_view bytes) {
    switch (Type) {
    case ImageTypes::BMP:
        return ReadBmpInfo(bytes);
    case ImageTypes::JPEG:
        return ReadJpegInfo(bytes);
    case ImageTypes::PNG:
        return ReadPngInfo(bytes);
    case ImageTypes::WEBP:
        return ReadWebpInfo(bytes);
    // True for an unknown type also ends the stream loop, so the first chunk settles the type.
    default:
        return true;
    }
}

bool ImageHeader::ReadBmpInfo(std::string_view bytes) {
    if (bytes.size() < 27)
        return false;
    const int64_t storedHeight = static_cast<int32_t>(LittleEndian(bytes, 22, 4)); // negative when stored top down
    Width = static_cast<int32_t>(LittleEndian(bytes, 18, 4));
    // The height was widened to 64 bits so that abs can hold the extreme case: -2147483648 becomes
    // 2147483648 and is then cut to INT32_MAX. A plain -600 becomes 600.
    Height = static_cast<int>(std::min<int64_t>(std::abs(storedHeight), INT32_MAX));
    return true;
}

// The first frame header counts, which may be that of a thumbnail.
bool ImageHeader::ReadJpegInfo(std::string_view bytes) {
    constexpr uint32_t firstFrameMarker = 0xFFC0;
    constexpr uint32_t lastFrameMarker = 0xFFC2;
    constexpr size_t frameHeaderSize = 9;
    // A frame header is two bytes of marker, two of length and one of precision, then height and
    // width, hence the 5 and 7 below. The scan moves byte by byte, not from segment to segment.
    for (; offset + frameHeaderSize < bytes.size(); ++offset) {
        const uint32_t marker = BigEndian(bytes, offset, 2);
        if (marker >= firstFrameMarker && marker <= lastFrameMarker) {
            Height = BigEndian(bytes, offset + 5, 2);
            Width = BigEndian(bytes, offset + 7, 2);
            return true;
        }
    }
    return false;
}

bool ImageHeader::ReadPngInfo(std::string_view bytes) {
    constexpr size_t fieldsSize = 12; // the chunk's type, width and height
    // Searches for the chunk's name. After the signature and a four-byte length it stands at 12,
    // which puts the width at 16 and the height at 20.
    for (; offset + fieldsSize < bytes.size(); ++offset) {
        if (bytes.substr(offset, 4) == "IHDR") {
            Width = static_cast<int32_t>(BigEndian(bytes, offset + 4, 4));
            Height = static_cast<int32_t>(BigEndian(bytes, offset + 8, 4));
            return true;
        }
    }
    return false;
}

bool ImageHeader::ReadWebpInfo(std::string_view bytes) {
    constexpr uint32_t low14Bits = 0x3FFF;
    if (bytes.size() < 16)
        return false;
    const std::string_view chunk = bytes.substr(12, 4);
    if (chunk == "VP8 " && bytes.size() >= 30) {
        // The two bits above the low 14 hold a scale, not a part of the size.
        Width = LittleEndian(bytes, 26, 2) & low14Bits;
        Height = LittleEndian(bytes, 28, 2) & low14Bits;
    } else if (chunk == "VP8L" && bytes.size() >= 25) {
        // Both sizes are stored less one, 14 bits each, the width lowest. For 512 by 256 the bits
        // are 511 + 255 * 16384 = 4178431.
        const uint32_t bits = LittleEndian(bytes, 21, 4);
        Width = (bits & low14Bits) + 1;
        Height = (bits >> 14 & low14Bits) + 1;
    } else if (chunk == "VP8X" && bytes.size() >= 30) {
        // Three bytes each, also less one: 7F 07 00 reads as 1919, so the width is 1920.
        Width = LittleEndian(bytes, 24, 3) + 1;
        Height = LittleEndian(bytes, 27, 3) + 1;
    }
    // Another chunk name leaves the size at 0 and still ends the scan, since the file header
    // stands only in the first chunk.
    return true;
}

std::string ImageHeader::ToString() const {
    // Indexed by the value of Type, so the names must keep the order of ImageTypes.
    constexpr const char* typeNames[] = {"BMP", "JPEG", "PNG", "WEBP", "Unknown"};
    return Format("Header[type: {0}, width: {1}, height: {2}]", typeNames[static_cast<int>(Type)], Width, Height);
}

TexturePtr ImageHeader::Parser2Texture(std::string_view bytes, std::string name) {
    return ToTexture(Pixels::Decode(bytes), std::move(name));
}

} // namespace vistrel
