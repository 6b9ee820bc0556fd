#pragma once

#include "languages/Translations.h"

#include "base/Xml.h"
#include "texts/EmojiNames.h"

namespace vistrel::tools {

// Every English text of the game by key, gathered from the tables, from the levels' targets and from the levels that
// tell something, and what other languages have for it.
// It notes faults and reads on, so that one run shows them all.
class TextTable {
public:
    explicit TextTable(const fs::path& content);

    // Throws a ContentError that lists all faults.
    void RequireSound() const;

    // What the game shows under each key, but for the texts that are built into their levels.
    std::map<std::string, std::string> TextsIn(const Language& language) const;

    struct Finding {
        std::string place;
        std::string message;
        bool mayWait = false; // for the next release
    };
    // The texts that a language lacks, and those that nothing asks it for.
    std::vector<Finding> Missing(const Language& language) const;
    std::vector<Finding> Superfluous(const Language& language) const;

    const Translations translations;

private:
    struct Entry {
        SourceLine place;
        std::string english;
        std::string emoji; // of a target
        std::string file;  // that holds its translations, within the folder of a language
        bool isInLevel = false;
    };

    void Fault(const SourceLine& place, const std::string& message) { faults += place.Name() + ": " + message + "\n"; }
    void ReadTargets(const fs::path& level);
    void ReadTarget(const SourceLine& place, const XmlNode& node);
    void ReadLevel(const fs::path& level);
    std::string EmojiOf(const XmlNode& target);
    void NameTargets();
    void CheckEntries();

    std::map<std::string, Entry> entries;
    std::map<std::string, Entry> targets;
    EmojiNames englishNames{English};
    std::string faults;
};

} // namespace vistrel::tools
