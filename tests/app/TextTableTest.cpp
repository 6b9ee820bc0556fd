#include "engine/text/Fonts.h"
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

// A language that must be complete, and the letters of its script.
struct FullLanguage {
    SystemLanguage language;
    const char* code;
    char16_t first, last;
};

constexpr FullLanguage fullLanguages[]{
    {SystemLanguage::English, "en", u'a', u'z'},
    {SystemLanguage::ChineseSimplified, "zh", 0x4E00, 0x9FFF},
    {SystemLanguage::Arabic, "ar", 0x0621, 0x064A},
    {SystemLanguage::Thai, "th", 0x0E01, 0x0E2E},
};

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

TEST_F(TextTableTest, ChineseArabicAndThaiAreComplete) {
    // The game's name and such as "x{0}" or "DVD" need no translation.
    const std::regex word("[A-Za-z][a-z]{2}");
    for (const auto& [key, text] : english) {
        if (!std::regex_search(ReplaceAll(*text, "Vistrel", ""), word))
            continue;
        for (const FullLanguage& full : fullLanguages) {
            const std::u16string letters = unicode::ToUtf16(*texts.at(full.language).at(key));
            EXPECT_TRUE(std::ranges::any_of(letters, [&](char16_t c) { return c >= full.first && c <= full.last; }))
                << key << " is not in " << full.code;
        }
    }
}

TEST_F(TextTableTest, TheFontsHaveEveryLetter) {
    Label& label = Scene::Root().AddChild("label").Add<Label>();
    for (const FullLanguage& full : fullLanguages) {
        Fonts::I().SetLanguage(full.code);
        for (const auto& [key, text] : texts.at(full.language)) {
            label.SetText(*text);
            const auto& glyphs = label.Layout().Glyphs();
            EXPECT_FALSE(glyphs.empty()) << key << " in " << full.code;
            EXPECT_TRUE(std::ranges::all_of(glyphs, [](const TextLayout::Glyph& glyph) { return glyph.id != 0; }))
                << key << " in " << full.code << ": " << *text;
        }
    }
}

} // namespace
} // namespace vistrel
