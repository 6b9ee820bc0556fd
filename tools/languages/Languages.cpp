/*
 * Reads the languages from JSON and checks them, so that callers get an English entry and
 * non-empty names whether or not the file exists.
 */
#include "languages/Languages.h"

#include "base/ContentError.h"
#include "base/Json.h"

#include <algorithm>

namespace vistrel::tools {

std::vector<Language> ReadLanguages(const fs::path& content) {
    const fs::path file = content / "languages.json";
    if (!fs::exists(file))
        return {{English, "English", "English", true}};
    std::vector<Language> languages;
    const Json json = ReadJson(file);
    for (const auto& [code, language] : json.Entries()) {
        languages.push_back(
            {code, language["name"].AsString(), language["localName"].AsString(), language["offered"].AsBool()});
        if (languages.back().name.empty() || languages.back().localName.empty())
            throw ContentError(file, 0, code + " needs a \"name\" and a \"localName\"");
    }
    // A missing translation is filled with the English text, so a list in which English is absent
    // or not offered is refused as a whole.
    const auto english = std::ranges::find(languages, English, &Language::code);
    if (english == languages.end() || !english->isOffered)
        throw ContentError(file, 0, "\"en\" must be among the languages, and \"offered\"");
    return languages;
}

} // namespace vistrel::tools
