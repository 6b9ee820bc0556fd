#pragma once

#include "base/Files.h"

namespace vistrel::tools {

// A language of languages.json.
struct Language {
    std::string code; // CLDR's, which also names the folder of its texts
    std::string name; // that the game knows it by, and that names its file
    std::string localName;
    bool isOffered = false;
};

inline constexpr const char* English = "en";

// In the order of the file, which is that of the game's list. Without the file there is English alone.
std::vector<Language> ReadLanguages(const fs::path& content);

} // namespace vistrel::tools
