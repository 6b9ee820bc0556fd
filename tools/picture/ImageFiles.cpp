#include "picture/ImageFiles.h"

#include "picture/Image.h"

#include <cstdio>
#include <cstdlib>
#include <jpeglib.h>
#include <png.h>
#include <stdexcept>

namespace vistrel::tools {
namespace {

constexpr int JpegQuality = 92;

Pixel Straight(Pixel pixel) {
    if (pixel.alpha == 0 || pixel.alpha == 255)
        return pixel;
    const auto divide = [&](int value) {
        return static_cast<uint8_t>(std::min(255, (value * 255 + pixel.alpha / 2) / pixel.alpha));
    };
    return {divide(pixel.blue), divide(pixel.green), divide(pixel.red), pixel.alpha};
}

Pixel MostOpaqueAround(const Image& image, int x, int y) {
    const Box around = Box{x - 1, y - 1, x + 2, y + 2}.Intersection(image.Bounds());
    Pixel best;
    for (int row = around.top; row < around.bottom; ++row)
        for (int column = around.left; column < around.right; ++column)
            if (image.At(column, row).alpha > best.alpha)
                best = image.At(column, row);
    return best;
}

std::string WritePng(const Image& image, png_uint_32 flags) {
    const Box& box = image.Bounds();
    Image straight(box);
    for (int y = box.top; y < box.bottom; ++y) {
        for (int x = box.left; x < box.right; ++x) {
            const Pixel own = image.At(x, y);
            Pixel& pixel = straight.At(x, y) = Straight(own.alpha > 0 ? own : MostOpaqueAround(image, x, y));
            pixel.alpha = own.alpha;
        }
    }

    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = image.Width();
    png.height = image.Height();
    png.format = PNG_FORMAT_BGRA;
    png.flags = flags;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::string bytes(size, '\0');
    if (!png_image_write_to_memory(&png, bytes.data(), &size, 0, straight.Data(), 0, nullptr))
        throw std::runtime_error(std::string("cannot encode a PNG picture: ") + png.message);
    bytes.resize(size);
    return bytes;
}

} // namespace

std::string EncodePng(const Image& image) {
    return WritePng(image, 0);
}

std::string EncodeDraftPng(const Image& image) {
    return WritePng(image, PNG_IMAGE_FLAG_FAST);
}

std::string EncodeJpeg(const Image& image) {
    jpeg_error_mgr errors;
    jpeg_compress_struct jpeg;
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    unsigned char* buffer = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &buffer, &size);

    jpeg.image_width = image.Width();
    jpeg.image_height = image.Height();
    jpeg.input_components = sizeof(Pixel);
    jpeg.in_color_space = JCS_EXT_BGRX;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, JpegQuality, TRUE);
    jpeg.comp_info[0].h_samp_factor = jpeg.comp_info[0].v_samp_factor = 1;

    jpeg_start_compress(&jpeg, TRUE);
    for (int y = 0; y < image.Height(); ++y) {
        // The library only reads the row, though its type says otherwise.
        auto row = reinterpret_cast<JSAMPROW>(const_cast<Pixel*>(image.Data() + y * image.Width()));
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);

    std::string bytes(reinterpret_cast<char*>(buffer), size);
    std::free(buffer);
    return bytes;
}

} // namespace vistrel::tools
