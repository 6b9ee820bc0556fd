/*
 * Decodes PNG and JPEG bytes to RGBA, reads a picture's size from its header, and writes pixels
 * back as PNG. The first bytes choose the decoder, and both decoders pass the claimed size through
 * Allocate before any pixel is decoded. Failures inside libjpeg jump back to the method that
 * called it; callers of Decode get nullopt and, if they asked, a reason.
 */
#include "engine/base/Strings.h"
#include "engine/draw/PictureSize.h"
#include "engine/draw/Sprite.h"

#include <csetjmp>
#include <cstdio>
#include <jpeglib.h>
#include <png.h>
#include <sys/mman.h>
// After jpeglib.h, whose settings it reads.
#include <jerror.h>

namespace vistrel {
namespace {

constexpr std::string_view pngSignature = "\x89PNG\r\n\x1A\n";
constexpr std::string_view jpegSignature = "\xFF\xD8";
constexpr size_t maxSide = 8192;
constexpr size_t maxPixelCount = 40'000'000;
// Neither format can squeeze a picture further, so a header that claims more is not believed.
constexpr size_t maxPixelsPerByte = 8300;
// A progressive JPEG may go over the whole picture again with each scan, so a small file could
// otherwise cost a great deal of time.
constexpr int maxJpegScans = 100;

// Touching fresh memory page by page costs more than decoding into it, above all in a virtual machine.
void AskForHugePages(void* start, size_t size) {
    // std::align moves start up to the next 2 MiB boundary and takes the skipped bytes off size;
    // it gives null if no whole huge page is left. Of 7 MiB starting 0.5 MiB past a boundary, 5.5
    // remain and 4 are advised.
    constexpr size_t hugePage = 2 << 20;
    if (std::align(hugePage, hugePage, start, size))
        madvise(start, size - size % hugePage, MADV_HUGEPAGE);
}

bool Allocate(Pixels& pixels, size_t width, size_t height, size_t fileSize, std::string& error) {
    // The sides are checked first, so their product cannot overflow. A file of 1000 bytes may
    // claim at most 8,300,000 pixels, so 3000 x 3000 is refused.
    if (width > maxSide || height > maxSide || width * height > std::min(maxPixelCount, fileSize * maxPixelsPerByte)) {
        error = Concat("a size of ", width, " x ", height, " is too large");
        return false;
    }
    pixels = {static_cast<int>(width), static_cast<int>(height)};
    // The advice must come after reserve, which fixes the address, and before resize, which can
    // already touch the pages.
    pixels.rgba.reserve(width * height * 4);
    AskForHugePages(pixels.rgba.data(), pixels.rgba.capacity());
    pixels.rgba.resize(width * height * 4);
    return true;
}

// A PNG is a row of chunks: the length, four letters, the contents and a checksum.
constexpr size_t chunkHeadSize = 8;
constexpr size_t chunkSumSize = 4;

// Big-endian, as PNG stores its numbers: 00 00 01 02 gives 258. The callers make sure that four
// bytes are there; the unsigned char keeps bytes above 127 from turning negative.
size_t PngNumber(std::string_view bytes, size_t at) {
    size_t number = 0;
    for (const unsigned char byte : bytes.substr(at, 4))
        number = number << 8 | byte;
    return number;
}

// libpng makes room for what a chunk claims to hold before it looks whether that is there.
bool ClaimsMoreThanItHas(std::string_view png) {
    // Hops from chunk to chunk by the claimed lengths without reading the contents. A first chunk
    // with 13 bytes of contents leads from 8 to 8 + 8 + 13 + 4 = 33.
    size_t at = pngSignature.size();
    while (at + chunkHeadSize <= png.size() && png.substr(at + 4, 4) != "IEND")
        at += chunkHeadSize + PngNumber(png, at) + chunkSumSize;
    return at > png.size();
}

bool DecodePng(std::string_view bytes, Pixels& pixels, std::string& error) {
    if (ClaimsMoreThanItHas(bytes)) {
        error = "it is cut short";
        return false;
    }
    png_image image{.version = PNG_IMAGE_VERSION};
    // The size is known only after this first call, and the buffer must exist before the second.
    // If Allocate refuses, its own reason is kept, as libpng has no message for that.
    bool decoded = png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()) &&
                   Allocate(pixels, image.width, image.height, bytes.size(), error);
    image.format = PNG_FORMAT_RGBA;
    decoded = decoded && png_image_finish_read(&image, nullptr, pixels.rgba.data(), 0, nullptr);
    if (!decoded && error.empty())
        error = image.message;
    // Needed above all when Allocate refused, because then no finishing call has released what
    // libpng holds.
    png_image_free(&image);
    return decoded;
}

// libjpeg reports an error by a call that must not return, so Decode holds nothing that has a destructor.
class JpegDecoder {
public:
    JpegDecoder() {
        // This fills in the whole table of handlers, so our own must be set after it.
        info.err = jpeg_std_error(&errors);
        info.client_data = this;
        errors.error_exit = &Fail;
        errors.emit_message = &Warn;
        progress.progress_monitor = &LimitScans;
    }
    // The libjpeg structure points into this object, so a copy would refer to the handlers and
    // client data of the first.
    JpegDecoder(const JpegDecoder&) = delete;
    ~JpegDecoder() { jpeg_destroy_decompress(&info); }

    bool Decode(std::string_view bytes, Pixels& pixels, std::string& error) {
        // Returns 0 at first; a later Fail comes back here with 1, its text already in message.
        // The pixels may then be partly filled, and the caller drops them.
        if (setjmp(escape)) {
            error = message;
            return false;
        }
        ReadHeader(bytes);
        if (!Allocate(pixels, info.image_width, info.image_height, bytes.size(), error))
            return false;
        // Must stand between reading the header, which sets a default, and the start of
        // decompression. The rows then come out as four bytes per pixel, as Allocate made room
        // for.
        info.out_color_space = JCS_EXT_RGBA;
        jpeg_start_decompress(&info);
        while (info.output_scanline < info.output_height) {
            JSAMPROW row = &pixels.rgba[size_t{info.output_scanline} * pixels.width * 4];
            jpeg_read_scanlines(&info, &row, 1);
        }
        return true;
    }

    std::optional<Vec2> Size(std::string_view bytes) {
        if (setjmp(escape))
            return std::nullopt;
        ReadHeader(bytes);
        return Vec2{static_cast<float>(info.image_width), static_cast<float>(info.image_height)};
    }

private:
    void ReadHeader(std::string_view bytes) {
        jpeg_create_decompress(&info);
        // Only now, because creating the decompressor clears the structure except for err and
        // client_data. It is created once per JpegDecoder, as only the destructor frees it.
        info.progress = &progress;
        jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
        jpeg_read_header(&info, TRUE);
    }

    [[noreturn]] static void Fail(j_common_ptr common) {
        // The jump needs the setjmp of a Decode or Size that is still running, so libjpeg may be
        // called only after it.
        auto& self = *static_cast<JpegDecoder*>(common->client_data);
        common->err->format_message(common, self.message);
        std::longjmp(self.escape, 1);
    }

    // Left alone, libjpeg makes up what is missing from a file that was cut short.
    static void Warn(j_common_ptr common, int) {
        // Other warnings and trace messages are dropped, and decoding goes on.
        if (common->err->msg_code == JWRN_JPEG_EOF)
            Fail(common);
    }

    static void LimitScans(j_common_ptr common) {
        // Scan 101 ends the decoding: ERREXIT goes through error_exit and so to Fail.
        if (static_cast<JpegDecoder*>(common->client_data)->info.input_scan_number > maxJpegScans)
            ERREXIT(common, JERR_BAD_SCAN_SCRIPT);
    }

    jpeg_decompress_struct info{};
    jpeg_error_mgr errors{};
    jpeg_progress_mgr progress{};
    std::jmp_buf escape;
    char message[JMSG_LENGTH_MAX] = "";
};

} // namespace

std::optional<Vec2> PictureSize(std::string_view bytes) {
    if (bytes.starts_with(jpegSignature))
        return JpegDecoder().Size(bytes);
    // The first chunk's contents begin with the width, at 8 + 8 = 16, and the height, at 20, so 24
    // bytes are enough.
    constexpr size_t width = pngSignature.size() + chunkHeadSize;
    constexpr size_t height = width + 4;
    if (!bytes.starts_with(pngSignature) || bytes.size() < height + 4)
        return std::nullopt;
    return Vec2{static_cast<float>(PngNumber(bytes, width)), static_cast<float>(PngNumber(bytes, height))};
}

std::optional<Pixels> Pixels::Decode(std::string_view bytes, std::string* error) {
    Pixels pixels;
    std::string reason;
    if (bytes.starts_with(pngSignature)) {
        if (DecodePng(bytes, pixels, reason))
            return pixels;
    } else if (bytes.starts_with(jpegSignature)) {
        if (JpegDecoder().Decode(bytes, pixels, reason))
            return pixels;
    } else {
        reason = "neither a PNG nor a JPEG picture";
    }
    if (error)
        *error = reason;
    return std::nullopt;
}

std::optional<Pixels> DecodeSinglePicture(std::string_view bytes, std::string* error) {
    constexpr float mostPixels = 1920 * 1200;
    // An unreadable size counts as 0 x 0 and goes on to Decode, which then gives the reason. Only
    // the product matters: 2000 x 1100 is let through although it is wider than 1920.
    const Vec2 size = PictureSize(bytes).value_or(Vec2{});
    if (size.x * size.y <= mostPixels)
        return Pixels::Decode(bytes, error);
    if (error)
        *error = "too many pixels";
    return std::nullopt;
}

std::string Pixels::EncodePng() const {
    png_image image{.version = PNG_IMAGE_VERSION,
                    .width = static_cast<png_uint_32>(width),
                    .height = static_cast<png_uint_32>(height),
                    .format = PNG_FORMAT_RGBA,
                    .flags = PNG_IMAGE_FLAG_FAST};
    // An upper bound, so one call is enough; it sets size to the bytes really written. On failure
    // the result is empty.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, 0);
    const bool written = png_image_write_to_memory(&image, bytes.data(), &size, 0, rgba.data(), 0, nullptr);
    bytes.resize(written ? size : 0);
    return bytes;
}

Color Pixels::At(int x, int y) const {
    // Rows follow each other without gaps: at width 10, pixel (3, 2) starts at byte (2 * 10 + 3) *
    // 4 = 92. The caller keeps x below width, since only the combined index is checked.
    const uint8_t* pixel = &rgba.at((static_cast<size_t>(y) * width + x) * 4);
    return {pixel[0] / 255.f, pixel[1] / 255.f, pixel[2] / 255.f, pixel[3] / 255.f};
}

} // namespace vistrel
