#include "engine/data/Files.h"
#include "engine/text/Fonts.h"
#include "engine/text/TextLayout.h"
#include "engine/text/Unicode.h"
#include "engine/ui/Label.h"
#include "host/text/I18n.h"
#include "host/text/TextHolders.h"
#include "support/GameTest.h"
#include "support/ProgramTest.h"

#include <filesystem>
#include <fstream>
#include <regex>

namespace vistrel {
namespace {

namespace fs = std::filesystem;

// Whether a text has letters of another script than Latin.
bool HasOwnScript(std::string_view text) {
    return std::ranges::any_of(unicode::ToUtf16(text),
                               [](char16_t c) { return c >= 0x370 && (c < 0x1E00 || c > 0x2BFF); });
}

class TextTableTest : public GameTest {
public:
    // Calls `check` with the first group of every match in the files under a folder of the sources.
    static void ForEachKey(const std::string& folder, const std::string& pattern,
                           const std::function<void(const std::string& key)>& check) {
        const std::regex naming(pattern);
        int found = 0;
        for (const auto& file : fs::recursive_directory_iterator(fs::path(SourceRoot()) / folder)) {
            if (!file.is_regular_file() || file.path().extension() == ".md")
                continue;
            SCOPED_TRACE(file.path().string());
            std::ifstream lines(file.path());
            for (std::string line; std::getline(lines, line);) {
                if (line.find('"') == line.npos)
                    continue;
                for (std::sregex_iterator match(line.begin(), line.end(), naming), end; match != end; ++match, ++found)
                    check((*match)[1]);
            }
        }
        EXPECT_GT(found, 0) << "nothing in " << folder << " matches " << pattern;
    }

    const std::map<SystemLanguageExtend, TextTable> texts = I18n::I().CurrentHolder().RequestAllTexts();
    const TextTable& english = texts.at(SystemLanguage::English);
};

TEST_F(TextTableTest, EveryKeyThatIsNamedExists) {
    const std::pair<std::string, std::string> namings[]{
        {"content/templates", R"re("key": *"(\w+)")re"},
        {"content/tables", R"re("(?:levelName|nameTextId|nameKey|titleKey|textKey)": *"(\w+)")re"},
        // The first argument, or the first and the second choice of a condition there.
        {"src", R"re(\bGet(?:Formatted)?Text\((?:[^"?,;]*\? )?"(\w+)"(?:[,)]| :))re"},
        {"src", R"re(\bGet(?:Formatted)?Text\([^"?,;]*\? "\w+" : "(\w+)")re"},
    };
    for (const auto& [folder, pattern] : namings)
        ForEachKey(folder, pattern, [&](const std::string& key) { EXPECT_TRUE(english.contains(key)) << key; });
}

TEST_F(TextTableTest, NoPlaceholderIsShownUnfilled) {
    const auto isPlain = [&](const std::string& key) {
        if (const auto text = english.find(key); text != english.end()) {
            EXPECT_EQ(text->second->find("{0"), std::string::npos) << key << " needs GetFormattedText";
        }
    };
    ForEachKey("content/templates", R"re("key": *"(\w+)")re", isPlain);
    ForEachKey("src", R"re(\bGetText\("(\w+)"\))re", isPlain);

    for (const auto& [key, text] : english)
        EXPECT_NO_THROW(Format(*text, 0, 1, 2, 3, 4)) << key;
}

TEST_F(TextTableTest, ALanguageIsWrittenInItsOwnScript) {
    // The game's name and such as "x{0}" or "DVD" need no translation.
    const std::regex word("[A-Za-z][a-z]{2}");
    std::string untranslated;
    for (const char* table : {"spare", "new"})
        untranslated += files::Read(Concat(SourceRoot(), "/content/texts/", table, ".csv")).value_or("");
    for (const auto& [key, text] : english) {
        if (!std::regex_search(ReplaceAll(*text, "Vistrel", ""), word) ||
            untranslated.find("\n" + key + ",") != untranslated.npos)
            continue;
        for (const auto& [language, table] : texts)
            EXPECT_TRUE(!HasOwnScript(language.LocalName) || HasOwnScript(*table.at(key)))
                << key << " is not in " << language.Name;
    }
}

TEST_F(TextTableTest, TheFontsHaveEveryLetter) {
    Label& label = Scene::Root().AddChild("label").Add<Label>();
    for (const auto& [language, table] : texts) {
        Fonts::I().SetLanguage(std::string(language.tag));
        for (const auto& [key, text] : table) {
            label.SetText(*text);
            const auto& glyphs = label.Layout().Glyphs();
            EXPECT_FALSE(glyphs.empty()) << key << " in " << language.Name;
            EXPECT_TRUE(std::ranges::all_of(glyphs, [](const TextLayout::Glyph& glyph) { return glyph.id != 0; }))
                << key << " in " << language.Name << ": " << *text;
        }
    }
}

} // namespace
} // namespace vistrel
