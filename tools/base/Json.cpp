/*
 * Parses a JSON file and turns the parser's message into an error with file and line.
 */
#include "base/Json.h"

#include "base/ContentError.h"
#include "base/Files.h"

#include <cstdio>

namespace vistrel::tools {

Json ReadJson(const fs::path& file) {
    std::string error;
    if (std::optional<Json> json = Json::Parse(ReadFile(file), &error))
        return std::move(*json);
    int line = 0, reasonStart = 0;
    std::sscanf(error.c_str(), "line %d, column %*d: %n", &line, &reasonStart);
    throw ContentError(file, line, "not JSON: " + error.substr(reasonStart));
}

} // namespace vistrel::tools
