#pragma once

#include <map>
#include <string>

namespace vistrel::tools {

// What emoji are called in one language, according to Unicode's CLDR annotations.
class EmojiNames {
public:
    // By CLDR's code, such as "de" or "zh_Hant".
    explicit EmojiNames(std::string language) : language(std::move(language)) {}

    // In sentence case; empty when the language has no name for it.
    std::string Find(const std::string& emoji);

    // The emoji that has this name, in small letters; empty when there is none.
    std::string EmojiCalled(const std::string& name);

private:
    void Load(const char* folder);

    std::string language;
    std::map<std::string, std::string> names;
    size_t loadedFolders = 0;
};

} // namespace vistrel::tools
