#include "core/content/ImageHeader.h"
#include "engine/base/Strings.h"

#include <gtest/gtest.h>
#include <sstream>

namespace vistrel {
namespace {

using namespace std::string_literals;

std::string Zeros(size_t count) {
    return std::string(count, '\0');
}

std::string JpegSegment(const std::string& content) {
    const size_t length = content.size() + 2;
    return "\xFF\xE1"s + static_cast<char>(length / 256) + static_cast<char>(length % 256) + content;
}

TEST(ImageHeaderTest, ReadsTypeAndSizeFromBytesAndFromAStream) {
    const std::string frame640x480 = "\xFF\xC2\0\x11\x08\x01\xE0\x02\x80\x03"s;
    const std::string thumbnail = "\xFF\xD8\xFF\xC0\0\x11\x08\0\x10\0\x10\x03"s;
    const std::string webp = "RIFF\0\0\0\0WEBP"s;
    const struct {
        std::string bytes;
        const char* type;
        int width, height;
    } cases[] = {
        {"\x89PNG\r\n\x1A\n\0\0\0\x0DIHDR\0\0\x02\x80\0\0\x01\xE0\x08"s, "PNG", 640, 480},
        {"BM" + Zeros(16) + "\x0A\0\0\0\x2C\x01\0\0\x01"s, "BMP", 10, 300},
        {"BM" + Zeros(16) + "\x0A\0\0\0\xD4\xFE\xFF\xFF\x01"s, "BMP", 10, 300},
        {"BM" + Zeros(20), "BMP", 0, 0},
        {"\xFF\xD8" + JpegSegment(thumbnail) + frame640x480, "JPEG", 16, 16},
        {"\xFF\xD8" + JpegSegment(Zeros(2000)) + frame640x480, "JPEG", 640, 480},
        {"\xFF\xD8\xFF\xFF" + frame640x480, "JPEG", 640, 480},
        {webp + "VP8 " + Zeros(10) + "\x88\x53\x64\0"s, "WEBP", 5000, 100},
        {webp + "VP8L" + Zeros(5) + "\x7F\xC2\x77\0"s, "WEBP", 640, 480},
        {webp + "VP8X" + Zeros(8) + "\xFF\xFF\x01\x09\0\0"s, "WEBP", 131072, 10},
        {webp + "ALPH" + Zeros(20), "WEBP", 0, 0},
        {"GIF", "Unknown", 0, 0},
    };
    for (const auto& c : cases) {
        const std::string expected = Concat("Header[type: ", c.type, ", width: ", c.width, ", height: ", c.height, "]");
        std::istringstream stream(c.bytes);
        EXPECT_EQ(ImageHeader::ParserImage(c.bytes).ToString(), expected);
        EXPECT_EQ(ImageHeader::ParserImage(stream).ToString(), expected);
        for (size_t size = 0; size < c.bytes.size(); ++size) {
            const std::vector<char> cut(c.bytes.begin(), c.bytes.begin() + size);
            const int width = ImageHeader::ParserImage({cut.data(), size}).Width;
            EXPECT_TRUE(width == 0 || width == c.width) << expected << " cut at " << size;
        }
    }
}

TEST(ImageHeaderTest, AMarkerThatLiesAcrossTwoReadsIsNotFound) {
    const std::string bytes = "\xFF\xD8" + JpegSegment(Zeros(1017)) + "\xFF\xC2\0\x11\x08\x01\xE0\x02\x80\x03"s;
    std::istringstream stream(bytes);
    EXPECT_EQ(ImageHeader::ParserImage(bytes).Width, 640);
    EXPECT_EQ(ImageHeader::ParserImage(stream).Width, 0);
}

TEST(ImageHeaderTest, StopsReadingOnceTheSizeIsKnown) {
    std::istringstream stream("BM" + Zeros(5000));
    ImageHeader::ParserImage(stream);
    EXPECT_EQ(stream.tellg(), 1024);
    EXPECT_THROW(ImageHeader::ParserImageFile("no such file"), std::runtime_error);
}

} // namespace
} // namespace vistrel
