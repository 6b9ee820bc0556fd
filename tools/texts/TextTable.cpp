/*
 * Gathers the game's English texts and compares the translations with them. The constructor does
 * all the reading: first the tables, then the levels, then the names of targets, and at last the
 * checks, each step relying on the entries of those before. Faults pile up in one string until
 * RequireSound throws them. The queries afterwards only read the entries and fall back from a
 * translation to an emoji's name and then to English.
 */
#include "texts/TextTable.h"

#include "base/ContentError.h"
#include "base/Strings.h"
#include "cases/CaseBuilder.h"
#include "levels/LevelMode.h"
#include "levels/Targets.h"
#include "scenes/SceneBuilder.h"

#include <regex>
#include <set>

namespace vistrel::tools {
namespace {

constexpr size_t MaxKeyBytes = 255;
// One less than two bytes can hold, since LanguageFile stores the length plus one.
constexpr size_t MaxTextBytes = 65534;

// No screen shows its texts.
constexpr const char* SpareTable = "spare.csv";
// Its texts are still to be translated.
constexpr const char* NewTable = "new.csv";
constexpr const char* TargetTable = "objects.csv";

// The placeholders, stray braces and rich-text tags of a text, sorted: a language may order them as it likes.
std::string Marks(const std::string& text) {
    // "<b>{0}</b>" becomes "</b> <b> {0}". The multiset keeps duplicates, so a translation that
    // drops one of two equal placeholders still differs.
    static const std::regex mark(R"(\{[^{}]{0,32}\}|[{}]|</?[A-Za-z]{1,16}(=[^<>]{0,32})?>)");
    const std::multiset<std::string> marks(std::sregex_token_iterator(text.begin(), text.end(), mark), {});
    std::string list;
    for (const std::string& one : marks)
        list += (list.empty() ? "" : " ") + one;
    return list.empty() ? "no placeholder or tag" : list;
}

// A row as it would stand in a table.
std::string Row(const std::string& key, const std::string& text) {
    const std::string cell = ReplaceAll(text, "\n", "\\n");
    // A cell with a comma or a quote is quoted and its quotes are doubled: Say "hi", now becomes
    // "Say ""hi"", now".
    return key + "," + (cell.find_first_of(",\"") == cell.npos ? cell : "\"" + ReplaceAll(cell, "\"", "\"\"") + "\"");
}

} // namespace

// `translations` is declared before `faults` and so is ready when its own faults are taken over.
TextTable::TextTable(const fs::path& content) : translations(content), faults(translations.Faults()) {
    for (const auto& [key, cell] : translations.In(English))
        entries[key] = {.place = cell.place, .english = cell.text, .file = cell.place.file.filename()};
    for (const fs::path& level : ListByExtension(content / "levels", ".svg"))
        if (IsCase(level) || IsScene(level))
            ReadLevel(level);
        else if (const LevelMode* mode = FindLevelMode(level); mode && mode->rules.HasNamedTargets())
            ReadTargets(level);
    // Waits until all levels are read, because a later level may supply a target's name or emoji.
    // CheckEntries comes after it, as it compares translations with the English found here.
    NameTargets();
    CheckEntries();
}

void TextTable::RequireSound() const {
    if (!faults.empty())
        throw ContentError(faults);
}

void TextTable::ReadLevel(const fs::path& level) {
    try {
        // A key that a table already has keeps that entry, and then isn't marked as built into a
        // level. The file comes from the part before the slash: "harbour/title" belongs in
        // "levels/harbour.csv".
        for (const LevelText& text : IsCase(level) ? ListCaseTexts(level) : ListSceneTexts(level))
            entries.try_emplace(text.key, Entry{.place = text.place,
                                                .english = text.text,
                                                .file = "levels/" + text.key.substr(0, text.key.find('/')) + ".csv",
                                                .isInLevel = true});
    } catch (const ContentError&) {
        // The level itself is refused for it.
    }
}

void TextTable::ReadTargets(const fs::path& level) {
    const XmlNode root = ReadXml(level);
    for (const XmlNode* target : FindTargets(root))
        ReadTarget({level, target->line}, *target);
}

// The emoji whose names a target takes: itself, the one that it names, or the one that is called as it is.
std::string TextTable::EmojiOf(const XmlNode& target) {
    if (target.Has("data-emoji") || target.name == "text")
        return PlainEmoji(Trim(target.Get("data-emoji", target.InnerText())));
    // Without a data-name the id serves: "Red_Apple" is looked up as "red apple".
    return englishNames.EmojiCalled(ToLower(ReplaceAll(target.Get("data-name", target.Get("id")), "_", " ")));
}

// Merges all targets with the same id, across levels, into one entry. The first sighting creates
// it, and later ones may add an emoji or a name that it lacks. A different emoji or name is a
// fault, which quotes the place of the entry.
void TextTable::ReadTarget(const SourceLine& place, const XmlNode& node) {
    const std::string id = node.Get("id");
    const Entry own{.place = place, .english = node.Get("data-name"), .emoji = EmojiOf(node), .file = TargetTable};
    Entry& first = targets.try_emplace("Obj_" + id, own).first->second;
    if (first.emoji.empty())
        first.emoji = own.emoji;
    if (!own.emoji.empty() && first.emoji != own.emoji)
        Fault(place, "the target \"" + id + "\" is " + first.emoji + " at " + first.place.Name());
    else if (first.english.empty() && !own.english.empty())
        first = {.place = place, .english = own.english, .emoji = first.emoji, .file = TargetTable};
    else if (!own.english.empty() && own.english != first.english)
        Fault(place, "the target \"" + id + "\" is named \"" + first.english + "\" at " + first.place.Name());
}

// Carries the merged targets over into the entries. A row in a table wins over data-name, since
// try_emplace leaves an existing entry alone; the emoji is set in both cases. Its English name
// serves only if there is still no text.
void TextTable::NameTargets() {
    for (const auto& [key, target] : targets) {
        Entry& entry = entries.try_emplace(key, target).first->second;
        entry.emoji = target.emoji;
        if (entry.english.empty() && !entry.emoji.empty())
            entry.english = englishNames.Find(entry.emoji);
        if (entry.english.empty())
            Fault(target.place, "the target has no name: add the row " + key +
                                    " to texts/objects.csv, or borrow an emoji's names with data-emoji");
    }
}

void TextTable::CheckEntries() {
    for (const auto& [key, entry] : entries) {
        // NameTargets has already reported targets without a name.
        if (entry.english.empty() && !targets.contains(key))
            Fault(entry.place, key + " has no English text");
        if (key.empty() || key.size() > MaxKeyBytes)
            Fault(entry.place, "a key has 1 to " + std::to_string(MaxKeyBytes) + " bytes");
    }
    for (const Language& language : translations.Languages())
        for (const auto& [key, cell] : translations.In(language.code)) {
            const auto entry = entries.find(key);
            // Neither case is a fault: a key without an entry is left to Superfluous, and an empty
            // cell counts as missing.
            if (entry == entries.end() || cell.text.empty())
                continue;
            if (cell.text.size() > MaxTextBytes)
                Fault(cell.place, key + " is too long");
            const std::string own = Marks(cell.text), english = Marks(entry->second.english);
            if (own != english)
                Fault(cell.place, key + " has " + own + ", but " + english + " in English");
        }
}

std::map<std::string, std::string> TextTable::TextsIn(const Language& language) const {
    EmojiNames names(language.code);
    std::map<std::string, std::string> texts;
    for (const auto& [key, entry] : entries) {
        if (entry.isInLevel)
            continue;
        // Every key gets a text, if need be the English one, so all languages have the same keys.
        // For English the emoji is skipped, because NameTargets has already put its name into the
        // entry.
        std::string& text = texts[key];
        text = translations.Find(language.code, key, "");
        if (text.empty() && !entry.emoji.empty() && language.code != English)
            text = names.Find(entry.emoji);
        if (text.empty())
            text = entry.english;
    }
    return texts;
}

// Unlike TextsIn, this includes the texts built into levels. A key counts as present if the
// language has its own text or a name for the emoji. Spare texts are left out, and for English the
// list is empty.
std::vector<TextTable::Finding> TextTable::Missing(const Language& language) const {
    EmojiNames names(language.code);
    std::vector<Finding> missing;
    for (const auto& [key, entry] : entries)
        if (entry.file != SpareTable && language.code != English && translations.Find(language.code, key, "").empty() &&
            (entry.emoji.empty() || names.Find(entry.emoji).empty()))
            missing.push_back({language.code + "/" + entry.file, Row(key, entry.english), entry.file == NewTable});
    // Groups the findings by file; being stable, the sort keeps them in order of key within each.
    std::ranges::stable_sort(missing, {}, &Finding::place);
    return missing;
}

std::vector<TextTable::Finding> TextTable::Superfluous(const Language& language) const {
    std::vector<Finding> superfluous;
    for (const auto& [key, cell] : translations.In(language.code))
        if (!entries.contains(key))
            superfluous.push_back({cell.place.Name(), Row(key, cell.text)});
    return superfluous;
}

} // namespace vistrel::tools
