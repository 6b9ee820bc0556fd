/*
 * Turns the texts of a content folder into the files that the game loads, and into a report for
 * translators. The functions that need texts build a fresh TextTable, which gathers and checks
 * everything, and then ask it for texts or findings. Building refuses a faulty table before it
 * writes anything; the report prints its findings first and throws afterwards.
 */
#include "texts/LanguageFiles.h"

#include "base/ContentError.h"
#include "base/Strings.h"
#include "core/config/SpriteNameColumns.h"
#include "texts/TextTable.h"

#include <algorithm>
#include <cstdio>

namespace vistrel::tools {
namespace {

// The game's language text file: a header, then for each entry a flag, the two lengths, the key and the text.
class LanguageFile {
public:
    // The key's length takes one byte and the text's field two, low byte first. A key of 5 bytes
    // with a text of 299 gives the field 300 and thus the bytes 0, 5, 44, 1. Longer keys or texts
    // would be cut off in these fields without an error.
    void Add(const std::string& key, const std::string& text) {
        const size_t textField = text.size() + 1; // 0 would mean no text at all
        bytes += {0, static_cast<char>(key.size()), static_cast<char>(textField), static_cast<char>(textField >> 8)};
        bytes += key + text;
    }

    const std::string& Bytes() const { return bytes; }

private:
    std::string bytes{'Q', 'L', 'T', 'A', 1, 0, 0, 0};
};

// What the endless mode asks for, as the game reads it: a header, then a line for each id. Empty when there are none.
std::string SpriteNames(const std::map<std::string, std::map<std::string, std::string>>& textsByCode) {
    const std::string head = "SpriteName_";
    std::string header = "id", csv;
    for (const std::string_view code : spriteNameColumns)
        header += "," + std::string(code);
    // Needs English among the languages. The key "SpriteName_7" starts the line "7".
    for (const auto& [key, english] : textsByCode.at(English)) {
        if (!key.starts_with(head))
            continue;
        csv += "\n" + key.substr(head.size());
        for (const std::string_view code : spriteNameColumns) {
            const auto texts = textsByCode.find(std::string(code));
            // A column whose language doesn't exist shows English. Otherwise at() finds the key,
            // because TextsIn gives every language the same keys.
            csv += "," + (texts == textsByCode.end() ? english : texts->second.at(key));
        }
    }
    return csv.empty() ? "" : header + csv + "\n";
}

} // namespace

std::vector<fs::path> ListTextInputs(const fs::path& content) {
    std::vector<fs::path> inputs = ListByExtension(content / "texts", ".csv");
    if (const fs::path languages = content / "languages.json"; fs::exists(languages))
        inputs.push_back(languages);
    // Levels count only beside tables or a language list, so a folder with nothing but levels has
    // no text inputs.
    if (!inputs.empty())
        for (const char* extension : {".svg", ".scene"})
            std::ranges::copy(ListByExtension(content / "levels", extension), std::back_inserter(inputs));
    return inputs;
}

void BuildLanguageFiles(const fs::path& content, Outputs& outputs) {
    const TextTable table(content);
    table.RequireSound();
    const fs::path folder = "Resources/VexelI18n";
    LanguageFile index;
    std::map<std::string, std::map<std::string, std::string>> textsByCode;
    for (const Language& language : table.translations.Languages()) {
        LanguageFile file;
        // The assignment also keeps the texts in textsByCode, which SpriteNames needs once all
        // languages are through.
        for (const auto& [key, text] : textsByCode[language.code] = table.TextsIn(language))
            file.Add(key, text);
        outputs.Write(folder / (language.name + ".bytes"), file.Bytes());
        // A language that isn't offered still gets its file, but neither a place in the index nor
        // a warning.
        if (!language.isOffered)
            continue;
        index.Add(language.name, language.localName);
        if (const size_t missing = table.Missing(language).size())
            std::fprintf(stderr, "%s: %zu missing, and shown in English; see vistrel-content --texts\n",
                         (content / "texts" / language.code).c_str(), missing);
    }
    outputs.Write(folder / "i18n.bytes", index.Bytes());
    if (const std::string names = SpriteNames(textsByCode); !names.empty())
        outputs.Write("Resources/Configs/SpriteNameConfig.csv", names);
}

std::map<std::string, std::string> EnglishTexts(const fs::path& content) {
    const TextTable table(content);
    table.RequireSound();
    // TextsIn looks only at the code, so the other fields can keep their defaults.
    return table.TextsIn({.code = English});
}

bool ReportTranslation(const fs::path& content, const std::string& code) {
    const TextTable table(content);
    const std::vector<Language>& languages = table.translations.Languages();
    if (!code.empty() && std::ranges::count(languages, code, &Language::code) == 0)
        throw ContentError(content / "languages.json", 0, "there is no language \"" + code + "\"");
    bool isComplete = true;
    for (const Language& language : languages) {
        // A given code selects its language even if the game doesn't offer it. English is the
        // source and is skipped either way, so asking for it prints nothing and counts as
        // complete.
        if (language.code == English || (code.empty() ? !language.isOffered : language.code != code))
            continue;
        const auto missing = table.Missing(language), superfluous = table.Superfluous(language);
        // A missing text's place starts at the language's folder and needs the path in front; a
        // superfluous one already names its own file.
        for (const TextTable::Finding& text : missing)
            std::printf("%s: missing: %s\n", (content / "texts" / text.place).c_str(), text.message.c_str());
        for (const TextTable::Finding& text : superfluous)
            std::printf("%s: superfluous: %s\n", text.place.c_str(), text.message.c_str());
        std::printf("%s: %zu missing, %zu superfluous\n", language.code.c_str(), missing.size(), superfluous.size());
        // Missing texts that may wait are printed and counted, but only the others, or superfluous
        // ones, make a language incomplete.
        isComplete = isComplete && std::ranges::all_of(missing, &TextTable::Finding::mayWait) && superfluous.empty();
    }
    // Puts the report out before RequireSound can throw.
    std::fflush(stdout);
    table.RequireSound();
    return isComplete;
}

} // namespace vistrel::tools
