#pragma once

#include <filesystem>
#include <gtest/gtest.h>
#include <map>

namespace vistrel {

// Runs the real content builder on a content folder that the test writes.
class BuilderTest : public testing::Test {
public:
    // A decoded picture, four bytes a pixel with straight alpha.
    struct Picture {
        int width = 0;
        int height = 0;
        std::vector<uint8_t> bytes;

        uint8_t* At(int x, int y) { return &bytes.at(4 * (static_cast<size_t>(y) * width + x)); }
    };

    BuilderTest();
    ~BuilderTest() override;

    void Write(const std::string& source, const std::string& text) const;

    // These tell whether the builder succeeded, and leave what it printed in `report`.
    bool Run(const std::vector<std::string>& arguments);
    bool Build();
    bool Preview(const std::string& source, const std::string& picture);

    testing::AssertionResult Reported(const std::string& part) const;
    bool Has(const std::string& file) const { return std::filesystem::exists(output / file); }
    std::string Read(const std::string& file) const;
    std::map<std::string, std::string> ReadBundle(const std::string& file) const;
    static Picture Decode(const std::string& pngOrJpeg);

    // A level that just passes, with its objects on a grid. `extra` comes last, on line 2.
    static std::string Level(const std::string& extra = "", int targets = 8, int objects = 50,
                             const std::string& root = R"(viewBox="-20 -40 1120 1520")");

    const std::filesystem::path folder;
    const std::filesystem::path content = folder / "content";
    const std::filesystem::path output = folder / "output";
    std::string report;
};

} // namespace vistrel
