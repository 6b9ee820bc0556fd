/*
 * Gathers the CSV tables under texts/ into one sorted map of keys per language and answers lookups
 * from it. The constructor tells a table's language by its folder and hands the file to ReadTable;
 * both add to the same string of faults and go on with the next table. Find falls back to English,
 * while Digest picks out the keys of one level by the prefix that TextKeysOf makes.
 */
#include "languages/Translations.h"

#include "base/ContentError.h"
#include "base/Csv.h"
#include "base/Strings.h"

#include <algorithm>

namespace vistrel::tools {
namespace {

// In Polish no line ends in a word of one letter, so a no-break space ties it to the next word.
std::string TieShortWords(std::string_view polish) {
    // Searches the original while building a copy, so that a tie does not hide the word after it:
    // in "a w domu" both spaces are replaced.
    std::string tied;
    size_t copied = 0;
    for (size_t space = polish.find(' '); space != polish.npos; space = polish.find(' ', space + 1)) {
        std::string_view word = polish.substr(0, space);
        word.remove_prefix(word.find_last_of(" \n(>") + 1);
        // The quote is several bytes in UTF-8, so it cannot join the set above, where each byte
        // would match on its own.
        if (constexpr std::string_view quote = "„"; word.starts_with(quote))
            word.remove_prefix(quote.size());
        if (word.size() != 1 || std::string_view("aiouwzAIOUWZ").find(word) == word.npos)
            continue;
        tied.append(polish, copied, space - copied).append("\u00A0");
        copied = space + 1;
    }
    return tied.append(polish, copied);
}

} // namespace

Translations::Translations(const fs::path& content) : languages(ReadLanguages(content)) {
    const fs::path folder = content / "texts";
    for (const fs::path& file : ListByExtension(folder, ".csv")) {
        const fs::path inside = file.lexically_relative(folder);
        // A file directly in texts/ is English; otherwise the topmost folder is the code, so
        // "pl/levels/decode.csv" belongs to "pl".
        const std::string code = inside.has_parent_path() ? inside.begin()->string() : English;
        const auto language = std::ranges::find(languages, code, &Language::code);
        try {
            if (language == languages.end())
                throw ContentError(file, 1, "there is no language \"" + code + "\" in languages.json");
            ReadTable(file, *language);
        } catch (const ContentError& error) {
            faults += error.what() + std::string("\n");
        }
    }
}

void Translations::ReadTable(const fs::path& file, const Language& language) {
    const std::vector<CsvRow> rows = ReadCsv(file);
    // The code must match the folder's, so a table in the wrong folder is refused before any row
    // is stored.
    if (rows.empty() || rows[0].cells != std::vector<std::string>{"key", language.code})
        throw ContentError(file, 1, "the first row must be key," + language.code);
    for (size_t index = 1; index < rows.size(); ++index) {
        const auto& [line, cells] = rows[index];
        const SourceLine place{file, line};
        const auto textOf = [&](const std::string& cell) {
            // Comes before the tying, which needs the real line break to see where a word starts.
            const std::string text = ReplaceAll(cell, "\\n", "\n");
            return language.code == "pl" ? TieShortWords(text) : text;
        };
        // The first text of a key wins, across all tables of a language: try_emplace leaves it
        // alone and the repeat is only noted.
        if (cells.size() != 2)
            faults += place.Name() + ": a row is a key and its " + language.name +
                      " text; a text with a comma goes in quotes\n";
        else if (const auto [known, isNew] = texts[language.code].try_emplace(cells[0], Cell{textOf(cells[1]), place});
                 !isNew)
            faults += place.Name() + ": the key " + cells[0] + " is also at " + known->second.place.Name() + "\n";
    }
}

const Translations::Texts& Translations::In(const std::string& code) const {
    static const Texts none;
    const auto found = texts.find(code);
    return found == texts.end() ? none : found->second;
}

// The result may be `english` itself, so it must not outlive that argument. An empty text counts
// as missing.
const std::string& Translations::Find(const std::string& code, const std::string& key,
                                      const std::string& english) const {
    const Texts& own = In(code);
    const auto found = own.find(key);
    return found == own.end() || found->second.text.empty() ? english : found->second.text;
}

std::string Translations::Digest(const fs::path& level) const {
    const std::string head = TextKeysOf(level);
    std::string all;
    // Code and name go in even without texts, so adding, renaming or reordering languages changes
    // the digest too.
    for (const Language& language : languages) {
        all += language.code + language.name + "\n";
        const Texts& own = In(language.code);
        // The map is sorted, so the keys with this prefix stand together and the first one without
        // it ends them.
        for (auto text = own.lower_bound(head); text != own.end() && text->first.starts_with(head); ++text)
            all += text->first + "\n" + text->second.text + "\n";
    }
    return tools::Digest(all);
}

std::string TextKeysOf(const fs::path& level) {
    // Made absolute first, so that a bare file name has a folder too.
    return fs::absolute(level).parent_path().filename().string() + "/" + level.stem().string() + "/";
}

std::string ReadEnglish(std::string_view line, const std::string& key, const SourceLine& place) {
    const std::string code(line.substr(0, line.find(':')));
    if (code != English)
        throw ContentError(place.file, place.line,
                           "only the line \"en: ...\" stands here; other languages have their text in texts/" + code +
                               "/levels/" + key.substr(0, key.find('/')) + ".csv, as " + key);
    return std::string(Trim(line.substr(code.size() + 1)));
}

} // namespace vistrel::tools
