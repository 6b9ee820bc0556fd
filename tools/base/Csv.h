#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace vistrel::tools {

struct CsvRow {
    int line = 0;
    std::vector<std::string> cells;
};

// Comma-separated UTF-8 with the usual quoting. Empty lines and those that begin with "#" are passed over.
std::vector<CsvRow> ReadCsv(const std::filesystem::path& file);

} // namespace vistrel::tools
