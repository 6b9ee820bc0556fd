#include "texts/LanguageFiles.h"

#include "base/ContentError.h"
#include "base/Json.h"
#include "base/Strings.h"
#include "base/Xml.h"
#include "levels/LevelMode.h"
#include "levels/Targets.h"
#include "texts/Csv.h"
#include "texts/EmojiNames.h"

#include <regex>
#include <set>

namespace vistrel::tools {
namespace {

const std::string English = "en";
constexpr size_t MaxKeyBytes = 255;
constexpr size_t MaxTextBytes = 65534;

// The game's language text file: a header, then for each entry a flag, the two lengths, the key and the text.
class LanguageFile {
public:
    void Add(const std::string& key, const std::string& text) {
        const size_t textField = text.size() + 1; // 0 would mean no text at all
        bytes += {0, static_cast<char>(key.size()), static_cast<char>(textField), static_cast<char>(textField >> 8)};
        bytes += key + text;
    }

    const std::string& Bytes() const { return bytes; }

private:
    std::string bytes{'Q', 'L', 'T', 'A', 1, 0, 0, 0};
};

struct Place {
    fs::path file;
    int line = 0;

    std::string Name() const { return file.string() + ":" + std::to_string(line); }
};

// The placeholders, stray braces and rich-text tags of a text, sorted: a language may order them as it likes.
std::string Marks(const std::string& text) {
    static const std::regex mark(R"(\{[^{}]{0,32}\}|[{}]|</?[A-Za-z]{1,16}(=[^<>]{0,32})?>)");
    const std::multiset<std::string> marks(std::sregex_token_iterator(text.begin(), text.end(), mark), {});
    std::string list;
    for (const std::string& one : marks)
        list += (list.empty() ? "" : " ") + one;
    return list.empty() ? "no placeholder or tag" : list;
}

// Every text of the game by key and language, gathered from the tables and from the levels' targets.
// It notes faults and reads on, so that one run shows them all.
class TextTable {
public:
    explicit TextTable(const Json& languages) : languages(languages) {}

    void ReadTable(const fs::path& file) {
        const std::vector<CsvRow> rows = ReadCsv(file);
        if (rows.empty())
            return;
        const auto& [line, header] = rows.front();
        if (header[0] != "key")
            throw ContentError(file, line, "the first row must name the columns, like key,en,zh");
        for (size_t column = 1; column < header.size(); ++column)
            if (languages[header[column]].IsNull())
                throw ContentError(file, line, "the column \"" + header[column] + "\" is not in languages.json");
        for (size_t index = 1; index < rows.size(); ++index)
            ReadRow({file, rows[index].line}, header, rows[index].cells);
    }

    void ReadTargets(const fs::path& level) {
        const XmlNode root = ReadXml(level);
        for (const XmlNode* target : FindTargets(root))
            ReadTarget({level, target->line}, *target);
    }

    // Whether a player could get by in it: it has a text of its own in at least half of the rows.
    bool IsTranslated(const std::string& code) const {
        const size_t filled = std::ranges::count_if(entries, [&](const auto& row) {
            const auto own = row.second.cells.find(code);
            return own != row.second.cells.end() && !own->second.empty();
        });
        return code == English || 2 * filled >= entries.size();
    }

    // Fills the cells that the tables leave empty.
    void NameTargets(const std::string& code, bool isOffered) {
        EmojiNames names(code);
        for (const auto& [key, target] : targets) {
            Entry& entry = entries.try_emplace(key, Entry{target.place}).first->second;
            std::string& cell = entry.cells[code];
            if (cell.empty() && code == English)
                cell = target.englishName;
            if (cell.empty() && !target.emoji.empty())
                cell = names.Find(target.emoji);
            if (cell.empty() && isOffered && unnamed.insert(key).second)
                Fault(target.place, "the target has no name in " + code + ": add the row " + key +
                                        " to texts/objects.csv, or borrow an emoji's names with data-emoji");
        }
    }

    void RequireSound() {
        for (auto& [key, entry] : entries) {
            if (entry.cells[English].empty() && !unnamed.contains(key))
                Fault(entry.place, key + " has no English text");
            if (key.empty() || key.size() > MaxKeyBytes)
                Fault(entry.place, "a key has 1 to " + std::to_string(MaxKeyBytes) + " bytes");
            const std::string marks = Marks(entry.cells[English]);
            for (const auto& [code, text] : entry.cells) {
                if (text.size() > MaxTextBytes)
                    Fault(entry.place, key + " is too long in " + code);
                if (const std::string own = Marks(text); !text.empty() && own != marks)
                    Fault(entry.place, key + " has " + own + " in " + code + ", but " + marks + " in English");
            }
        }
        if (!faults.empty())
            throw ContentError(faults);
    }

    LanguageFile Texts(const std::string& code) const {
        LanguageFile file;
        for (const auto& [key, entry] : entries) {
            const auto own = entry.cells.find(code);
            file.Add(key, own == entry.cells.end() || own->second.empty() ? entry.cells.at(English) : own->second);
        }
        return file;
    }

private:
    struct Entry {
        Place place;
        std::map<std::string, std::string> cells;
    };

    struct Target {
        Place place;
        std::string emoji;
        std::string englishName;
    };

    void Fault(const Place& place, const std::string& message) { faults += place.Name() + ": " + message + "\n"; }

    void ReadRow(const Place& place, const std::vector<std::string>& header, const std::vector<std::string>& cells) {
        if (cells.size() > header.size())
            return Fault(place, "more cells than columns; a text with a comma goes in quotes");
        const auto [entry, isNew] = entries.try_emplace(cells[0], Entry{place});
        if (!isNew)
            return Fault(place, "the key " + cells[0] + " is also at " + entry->second.place.Name());
        for (size_t column = 1; column < cells.size(); ++column)
            entry->second.cells[header[column]] = ReplaceAll(cells[column], "\\n", "\n");
    }

    // The emoji whose names a target takes: itself, the one that it names, or the one that is called as it is.
    std::string EmojiOf(const XmlNode& target) {
        if (target.Has("data-emoji") || target.name == "text")
            return PlainEmoji(Trim(target.Get("data-emoji", target.InnerText())));
        return englishNames.EmojiCalled(ToLower(ReplaceAll(target.Get("data-name", target.Get("id")), "_", " ")));
    }

    void ReadTarget(const Place& place, const XmlNode& node) {
        const std::string id = node.Get("id");
        const Target own{place, EmojiOf(node), node.Get("data-name")};
        Target& first = targets.try_emplace("Obj_" + id, own).first->second;
        if (first.emoji.empty())
            first.emoji = own.emoji;
        if (!own.emoji.empty() && first.emoji != own.emoji)
            Fault(place, "the target \"" + id + "\" is " + first.emoji + " at " + first.place.Name());
        else if (first.englishName.empty() && !own.englishName.empty())
            first = {place, first.emoji, own.englishName};
        else if (!own.englishName.empty() && own.englishName != first.englishName)
            Fault(place, "the target \"" + id + "\" is named \"" + first.englishName + "\" at " + first.place.Name());
    }

    const Json& languages;
    std::map<std::string, Entry> entries;
    std::map<std::string, Target> targets;
    EmojiNames englishNames{English};
    std::set<std::string> unnamed;
    std::string faults;
};

Json ReadLanguages(const fs::path& file) {
    const Json languages = ReadJson(file);
    for (const auto& [code, language] : languages.Entries())
        if (language["name"].AsString().empty() || language["localName"].AsString().empty())
            throw ContentError(file, 0, code + " needs a \"name\" and a \"localName\"");
    if (languages[English].IsNull())
        throw ContentError(file, 0, "\"en\" must be among the languages");
    return languages;
}

// Gives the codes of the languages that the game offers.
std::set<std::string> ReadSources(const TextSources& sources, const Json& languages, TextTable& table) {
    for (const fs::path& file : sources.tables)
        table.ReadTable(file);
    std::set<std::string> offered;
    for (const auto& [code, language] : languages.Entries())
        if (table.IsTranslated(code))
            offered.insert(code);
    for (const fs::path& level : sources.levels)
        if (const LevelMode* mode = FindLevelMode(level); mode && mode->rules.HasNamedTargets())
            table.ReadTargets(level);
    return offered;
}

} // namespace

TextSources TextSources::In(const fs::path& content) {
    return {content / "languages.json", ListByExtension(content / "texts", ".csv"),
            ListByExtension(content / "levels", ".svg")};
}

void BuildLanguageFiles(const TextSources& sources, const fs::path& folder, Outputs& outputs) {
    const Json languages = ReadLanguages(sources.languages);
    TextTable table(languages);
    const std::set<std::string> offered = ReadSources(sources, languages, table);
    LanguageFile index;
    for (const auto& [code, language] : languages.Entries()) {
        table.NameTargets(code, offered.contains(code));
        if (offered.contains(code))
            index.Add(language["name"].AsString(), language["localName"].AsString());
    }
    table.RequireSound();

    for (const auto& [code, language] : languages.Entries())
        outputs.Write(folder / (language["name"].AsString() + ".bytes"), table.Texts(code).Bytes());
    outputs.Write(folder / "i18n.bytes", index.Bytes());
}

void CheckTexts(const TextSources& sources) {
    const Json languages = ReadLanguages(sources.languages);
    TextTable table(languages);
    for (const std::string& code : ReadSources(sources, languages, table))
        table.NameTargets(code, true);
    table.RequireSound();
}

} // namespace vistrel::tools
