/*
 * Gives each test its own content folder, runs the builder on it as a separate process and reads
 * back what that wrote. Write fills the content folder, Run starts the program and keeps its
 * output and messages in the report, and the reading methods look in the output folder. A test
 * therefore writes first, then builds, then reads.
 */
#include "support/BuilderTest.h"

#include "engine/draw/Sprite.h"
#include "engine/io/Bundle.h"

#include <cstdio>
#include <fstream>
#include <sstream>
#include <unistd.h>

namespace vistrel {

namespace fs = std::filesystem;

// The process number keeps test programs that run side by side apart. Tests within one process
// share the name, so the destructor has to empty the place for the next.
BuilderTest::BuilderTest() : folder(fs::temp_directory_path() / ("vistrel-builder-" + std::to_string(getpid()))) {
    fs::create_directories(output);
    Write("languages.json", R"({"en": {"name": "English", "localName": "English", "offered": true},
                                "de": {"name": "German", "localName": "Deutsch"},
                                "pl": {"name": "Polish", "localName": "Polski"},
                                "zh_Hant": {"name": "ChineseTraditional", "localName": "繁體中文", "offered": true}})");
}

BuilderTest::~BuilderTest() {
    fs::remove_all(folder);
}

void BuilderTest::Write(const std::string& source, const std::string& text) const {
    fs::create_directories((content / source).parent_path());
    // The unnamed stream closes at the end of this statement, so the text is on disk before the
    // builder starts.
    std::ofstream(content / source) << text;
}

bool BuilderTest::Build() {
    return Run({content, output});
}

bool BuilderTest::Preview(const std::string& source, const std::string& picture) {
    return Run({"--preview", content / source, output / picture});
}

bool BuilderTest::Run(const std::vector<std::string>& arguments) {
    // The builder is expected beside the test program, whatever the working directory. Quotes keep
    // paths with spaces whole, but an argument must not contain a single quote itself.
    std::string command = "'" + fs::read_symlink("/proc/self/exe").replace_filename("vistrel-content").string() + "'";
    for (const std::string& argument : arguments)
        command += " '" + argument + "'";
    FILE* pipe = popen((command + " 2>&1").c_str(), "r");
    report.clear();
    // Reading to the end before pclose keeps the builder from blocking on a full pipe. The int
    // tells EOF from a byte of 255.
    for (int letter; (letter = std::fgetc(pipe)) != EOF;)
        report += static_cast<char>(letter);
    const int status = pclose(pipe);
    // A refusal exits with 1 and is a normal answer. A crash or another exit status fails the
    // test, even one that expects a refusal.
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
    std::string error;
    if (const BundlePtr bundle = Bundle::Open(output / file, &error))
        for (const Bundle::Entry& entry : bundle->Entries())
            entries[entry.name] = entry.bytes;
    else
        ADD_FAILURE() << file << ": " << error;
    return entries;
}

BuilderTest::Picture BuilderTest::Decode(const std::string& pngOrJpeg) {
    Pixels pixels = Pixels::Decode(pngOrJpeg).value();
    return {pixels.width, pixels.height, std::move(pixels.rgba)};
}

std::string BuilderTest::Level(const std::string& extra, int targets, int objects, const std::string& root) {
    const char* const Targets[] = {"🦉", "🍎", "🎻", "🚀", "🐸", "🎩", "🍇", "🚂",
                                   "🦊", "🐙", "🌵", "🧲", "🍉", "🎸", "🦀"};
    std::string svg =
        R"(<svg xmlns="http://www.w3.org/2000/svg" font-size="64" data-background="#F4E4C0" )" + root + ">";
    for (int index = 0; index < objects; ++index) {
        const bool isTarget = index < targets;
        // Ten objects make a row: index 12 lands at x = 90 + 2 * 100 = 290 and y = 120 + 100 =
        // 220. Targets come first and take their signs from the table, so there can be at most 15.
        svg += "<text x='" + std::to_string(90 + index % 10 * 100) + "' y='" + std::to_string(120 + index / 10 * 100) +
               (isTarget ? "' id='t" + std::to_string(index) : "") + "'>" + (isTarget ? Targets[index] : "📚") +
               "</text>";
    }
    return svg + "\n" + extra + "</svg>";
}

} // namespace vistrel
