#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>

namespace vistrel::tools {

// A fault in a source file. Its text reads "file:line: what is wrong", which editors can jump to; several faults take
// a line each.
class ContentError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;

    // Line 0 stands for the file as a whole.
    ContentError(const std::filesystem::path& file, int line, const std::string& message)
        : std::runtime_error(file.string() + (line > 0 ? ":" + std::to_string(line) : "") + ": " + message) {}
};

} // namespace vistrel::tools
