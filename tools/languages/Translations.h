#pragma once

#include "languages/Languages.h"

#include <map>

namespace vistrel::tools {

// A line that is to blame for a fault.
struct SourceLine {
    fs::path file;
    int line = 0;

    std::string Name() const { return file.string() + ":" + std::to_string(line); }
};

// A text that a level's own files hold, in English.
struct LevelText {
    std::string key;
    std::string text;
    SourceLine place;
};

// What texts/ holds: the English tables, and those in the folder of every other language. Faults are noted, so that one
// run shows them all and the levels are built in spite of them.
class Translations {
public:
    struct Cell {
        std::string text;
        SourceLine place;
    };
    using Texts = std::map<std::string, Cell>;

    // None, for a drawing that is only looked at.
    Translations() : languages{{English, "English", "English", true}} {}
    explicit Translations(const fs::path& content);

    const std::vector<Language>& Languages() const { return languages; }
    const Texts& In(const std::string& code) const;
    // The English text stands in for a missing one.
    const std::string& Find(const std::string& code, const std::string& key, const std::string& english) const;

    // All that a level can take from here. It changes only when the level's own texts do.
    std::string Digest(const fs::path& level) const;

    const std::string& Faults() const { return faults; }

private:
    void ReadTable(const fs::path& file, const Language& language);

    std::vector<Language> languages;
    std::map<std::string, Texts> texts; // by the language's code
    std::string faults;
};

// The first part of the keys of a level's texts, such as "decode/01_treehouse/".
std::string TextKeysOf(const fs::path& level);

// Reads the text of a line such as "en: Where is it?", which stands below what it says. `key` is that of the text.
// Any other language is refused, with the place where its text belongs.
std::string ReadEnglish(std::string_view line, const std::string& key, const SourceLine& place);

} // namespace vistrel::tools
