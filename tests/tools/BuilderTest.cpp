/*
 * Runs the vistrel-content program as a child process on sources that a test writes, and reads
 * back what it made. The constructor prepares the folders and a list of two languages. Write adds
 * sources, then Build or Preview goes through Run, which keeps the program's output in report for
 * Reported. Read and ReadBundle fetch files from the output folder, and Decode turns PNG or JPEG
 * bytes into pixels of four channels.
 */
#include "tools/BuilderTest.h"

#include <cstdio>
#include <fstream>
#include <jpeglib.h>
#include <png.h>
#include <sstream>
#include <unistd.h>
#include <zip.h>

namespace vistrel {
namespace {

namespace fs = std::filesystem;

BuilderTest::Picture DecodePng(const std::string& bytes) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    EXPECT_TRUE(png_image_begin_read_from_memory(&png, bytes.data(), bytes.size()));
    png.format = PNG_FORMAT_RGBA;
    BuilderTest::Picture picture{static_cast<int>(png.width), static_cast<int>(png.height)};
    picture.bytes.resize(PNG_IMAGE_SIZE(png));
    EXPECT_TRUE(png_image_finish_read(&png, nullptr, picture.bytes.data(), 0, nullptr));
    return picture;
}

// Gives the same four bytes a pixel as DecodePng, so that callers need not know the format. The
// rows are read one at a time straight into the picture.
BuilderTest::Picture DecodeJpeg(const std::string& bytes) {
    jpeg_error_mgr errors;
    jpeg_decompress_struct jpeg;
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&jpeg, TRUE);
    jpeg.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    BuilderTest::Picture picture{static_cast<int>(jpeg.output_width), static_cast<int>(jpeg.output_height)};
    picture.bytes.resize(4 * jpeg.output_width * jpeg.output_height);
    for (int y = 0; y < picture.height; ++y) {
        JSAMPROW row = picture.At(0, y);
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_destroy_decompress(&jpeg);
    return picture;
}

} // namespace

// The process id keeps test programs that run at the same time out of each other's folder.
BuilderTest::BuilderTest() : folder(fs::temp_directory_path() / ("vistrel-builder-" + std::to_string(getpid()))) {
    fs::create_directories(output);
    Write("languages.json", R"({"en": {"name": "English", "localName": "English"},
                                "de": {"name": "German", "localName": "Deutsch"}})");
}

BuilderTest::~BuilderTest() {
    fs::remove_all(folder);
}

void BuilderTest::Write(const std::string& source, const std::string& text) const {
    fs::create_directories((content / source).parent_path());
    std::ofstream(content / source) << text;
}

bool BuilderTest::Build() {
    return Run({content, output});
}

bool BuilderTest::Preview(const std::string& source, const std::string& picture) {
    return Run({"--preview", content / source, output / picture});
}

bool BuilderTest::Run(const std::vector<std::string>& arguments) {
    std::string command = "'" + fs::read_symlink("/proc/self/exe").replace_filename("vistrel-content").string() + "'";
    for (const std::string& argument : arguments)
        command += " '" + argument + "'";
    FILE* pipe = popen((command + " 2>&1").c_str(), "r");
    report.clear();
    // An int, since a char could not tell EOF from a byte of 255.
    for (int letter; (letter = std::fgetc(pipe)) != EOF;)
        report += static_cast<char>(letter);
    const int status = pclose(pipe);
    // Exit codes 0 and 1 are both answers that a test may expect; a signal or a higher code fails
    // it here.
    EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) <= 1) << report;
    return status == 0;
}

testing::AssertionResult BuilderTest::Reported(const std::string& part) const {
    return testing::AssertionResult(report.find(part) != report.npos) << "the builder said:\n" << report;
}

std::string BuilderTest::Read(const std::string& file) const {
    EXPECT_TRUE(Has(file)) << file;
    std::ostringstream bytes;
    bytes << std::ifstream(output / file, std::ios::binary).rdbuf();
    return bytes.str();
}

std::map<std::string, std::string> BuilderTest::ReadBundle(const std::string& file) const {
    std::map<std::string, std::string> entries;
    zip_t* archive = zip_open((output / file).c_str(), ZIP_RDONLY | ZIP_CHECKCONS, nullptr);
    EXPECT_TRUE(archive) << file;
    for (int index = 0; index < zip_get_num_entries(archive, 0); ++index) {
        zip_stat_t status;
        zip_stat_index(archive, index, 0, &status);
        // Entries are keyed by their name without folder and extension, so main.png is found as
        // "main". The buffer gets its full size first, as zip_fread writes into it.
        std::string& bytes = entries[fs::path(status.name).stem()] = std::string(status.size, '\0');
        zip_file_t* entry = zip_fopen_index(archive, index, 0);
        zip_fread(entry, bytes.data(), bytes.size());
        zip_fclose(entry);
    }
    zip_discard(archive);
    return entries;
}

BuilderTest::Picture BuilderTest::Decode(const std::string& pngOrJpeg) {
    // A JPEG begins with the bytes FF D8; whatever else comes is read as PNG.
    return pngOrJpeg.starts_with("\xFF\xD8") ? DecodeJpeg(pngOrJpeg) : DecodePng(pngOrJpeg);
}

std::string BuilderTest::Level(const std::string& extra, int targets, int objects, const std::string& root) {
    const char* const Targets[] = {"🦉", "🍎", "🎻", "🚀",    "🐸", "🎩", "🍇",   "🚂",
                                   "🦊", "🐙", "🌵", "🧲", "🍉", "🎸", "🦀"};
    std::string svg =
        R"(<svg xmlns="http://www.w3.org/2000/svg" font-size="64" data-background="#F4E4C0" )" + root + ">";
    for (int index = 0; index < objects; ++index) {
        const bool isTarget = index < targets;
        svg += "<text x='" + std::to_string(90 + index % 10 * 100) + "' y='" + std::to_string(120 + index / 10 * 100) +
               (isTarget ? "' id='t" + std::to_string(index) : "") + "'>" + (isTarget ? Targets[index] : "📚") +
               "</text>";
    }
    return svg + "\n" + extra + "</svg>";
}

} // namespace vistrel
