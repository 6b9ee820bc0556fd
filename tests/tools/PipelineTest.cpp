/*
 * Runs the content builder on small trees and checks its incremental builds, its complaints and
 * the files it makes from texts, levels and sprites. Tests write sources, call Build or Run, then
 * look at the report and the output, often several times over the same tree, so that each later
 * step depends on what the earlier build left behind. Many faults are gathered into one build,
 * because one run is expected to report them all. Language files are read back through the game's
 * own reader.
 */
#include "support/BuilderTest.h"
#include "support/ProgramTest.h"

#include "engine/data/Json.h"
#include "host/text/LanguageFormats.h"

namespace vistrel {
namespace {

using ContentBuild = BuilderTest;

// Returns the texts by key; should a key occur twice, the later one wins. Looking up a missing key
// with [] gives an empty text and does not throw.
std::map<std::string, std::string> ParseLanguageFile(const std::string& bytes) {
    // The length is given because the header contains zero bytes, at which a plain string literal
    // would end.
    EXPECT_EQ(bytes.substr(0, 8), std::string("QLTA\1\0\0\0", 8));
    std::map<std::string, std::string> texts;
    for (const auto& [key, text] : LanguageTextAsset::Reader(bytes))
        texts[key] = text.value();
    return texts;
}

std::string Square(int size, const std::string& colour, const std::string& attributes = "") {
    // The same extent serves the drawing and its rectangle, so the colour fills the sprite up to
    // its edges.
    const std::string extent = "width='" + std::to_string(size) + "' height='" + std::to_string(size) + "' ";
    return "<svg " + extent + attributes + "><rect " + extent + "fill='" + colour + "'/></svg>";
}

TEST_F(ContentBuild, RebuildsOnlyWhatChangedAndRemovesWhatIsGone) {
    Write("templates/Menu.json", "{}");
    Write("tables/Configs/levels.csv", "one");
    // The script gives no output, so it is not among the three that are built.
    Write("tables/make.py", "");
    ASSERT_TRUE(Build()) << report;
    EXPECT_TRUE(Reported("3 built")) << "two copies and the language files";

    // Writing the same text again is no change: what counts is the content, not that the file was
    // touched.
    Write("templates/Menu.json", "{}");
    ASSERT_TRUE(Build());
    EXPECT_TRUE(Reported("0 built, 3 up to date"));

    Write("tables/Configs/levels.csv", "two");
    ASSERT_TRUE(Build());
    EXPECT_TRUE(Reported("1 built, 2 up to date"));
    EXPECT_EQ(Read("Resources/Configs/levels.csv"), "two");

    // The source is unchanged, but an output that has vanished must still be made again.
    std::filesystem::remove(output / "Resources/UIPrefab/Menu.json");
    ASSERT_TRUE(Build());
    EXPECT_TRUE(Has("Resources/UIPrefab/Menu.json"));

    std::filesystem::remove(content / "tables/Configs/levels.csv");
    ASSERT_TRUE(Build());
    // The last file of the folder is gone, and the folder goes with it.
    EXPECT_FALSE(Has("Resources/Configs"));
    EXPECT_TRUE(Has("Resources/UIPrefab/Menu.json"));
}

TEST_F(ContentBuild, AFaultKeepsTheLastGoodOutputAndIsReportedUntilMended) {
    Write("templates/Menu.json", "{}");
    ASSERT_TRUE(Build());
    Write("templates/Menu.json", "{\n// a comment\n\"a\": ,}");
    Write("settings.json", "{}");
    // The second run changes nothing, so it shows that a failed file is not remembered as up to
    // date.
    for (int run = 0; run < 2; ++run) {
        EXPECT_FALSE(Build());
        EXPECT_TRUE(Reported("Menu.json:3: not JSON"));
    }
    EXPECT_EQ(Read("Resources/UIPrefab/Menu.json"), "{}");
    // One bad file does not hold up the others, and the bad one keeps its earlier output.
    EXPECT_TRUE(Has("settings.json"));
    Write("templates/Menu.json", "[]");
    EXPECT_TRUE(Build());
}

TEST_F(ContentBuild, NamesTheFileAndPlaceOfEachFault) {
    struct Case {
        std::string file, text, message;
    };
    const Case cases[] = {
        {"art/a/x.svg", "<svg>\n<g></svg>", "x.svg:2: not well-formed XML"},
        {"art/b/x.svg", Square(10, "red", "data-border='6 0 6 0'"), "x.svg:1: data-border"},
        {"art/c/x.svg", Square(2045, "red"), "x.svg:1: a sprite measures at most"},
        {"fonts.json", R"({"Main": "No Such Font"})", "fonts.json: Main: "},
        {"sounds/beep.json", "{", "beep.json:1: not JSON"},
        {"sounds/loud.json", R"({"tracks": [{"instrument": "bell", "notes": "C4", "gain": 30}]})",
         "loud.json: track 1: \"gain\" must be a number from -60.0 to 20.0"},
        {"levels/chess/01.svg", "<svg/>", "01.svg: a level lies in the folder of its mode"},
        {"texts/a.csv", "key,en\nYes,Yes\nNo,", "a.csv:3: No has no English text"},
        {"texts/b.csv", "key,en\nLong,\"a\nb\"\nYes,Again", "b.csv:4: the key Yes is also at"},
        {"texts/c.csv", "key,en\nHello,Hello, you", "c.csv:2: a row is a key and its English text"},
        {"texts/de/a.csv", "key,de\nYes,Ja\nYes,Jawohl", "a.csv:3: the key Yes is also at"},
        {"texts/de/b.csv", "key,fr\nYes,Oui", "b.csv:1: the first row must be key,de"},
        {"texts/xx/a.csv", "key,xx\nYes,X", "a.csv:1: there is no language \"xx\""},
        {"levels/findobj/a.svg", "<svg><text id='owl'>🦉</text></svg>", "a.svg:1: the picture needs a viewBox"},
        {"levels/findobj/b.svg", "<svg><text id='owl'>🦅</text></svg>", "b.svg:1: the target \"owl\" is 🦉 at"},
        {"tables/UIPrefab/Twin.json", "{}", "makes Resources/UIPrefab/Twin.json"},
    };
    // This file and the one in tables/UIPrefab would both become the same output.
    Write("templates/Twin.json", "{}");
    for (const Case& fault : cases)
        Write(fault.file, fault.text);
    EXPECT_FALSE(Build());
    for (const Case& fault : cases)
        EXPECT_TRUE(Reported(fault.message)) << fault.message;
}

TEST_F(ContentBuild, AMissingTextIsEnglishWithAWarningAndWithdrawsNoLanguage) {
    Write("texts/a.csv", "key,en\nYes,Yes\nNo,\"No, thanks\"");
    Write("texts/spare.csv", "key,en\nLater,Later");
    // An empty cell counts as missing, and "Old" has no English row. A build only warns about such
    // things, while --texts fails.
    Write("texts/zh_Hant/a.csv", "key,zh_Hant\nYes,是\nNo,\nOld,舊");
    Write("levels/findobj/01.svg", Level());
    ASSERT_TRUE(Build()) << report;
    // "Later" is not translated either, but its file has no counterpart in this language, and the
    // count stays at one.
    EXPECT_TRUE(Reported("texts/zh_Hant: 1 missing"));
    const auto index = ParseLanguageFile(Read("Resources/VexelI18n/i18n.bytes"));
    EXPECT_TRUE(index.contains("ChineseTraditional"));
    EXPECT_FALSE(index.contains("German")) << "languages.json does not offer it";
    EXPECT_EQ(ParseLanguageFile(Read("Resources/VexelI18n/ChineseTraditional.bytes"))["No"], "No, thanks");

    EXPECT_FALSE(Run({"--texts", content}));
    EXPECT_TRUE(Reported("texts/zh_Hant/a.csv: missing: No,\"No, thanks\"\n"));
    EXPECT_TRUE(Reported("texts/zh_Hant/a.csv:4: superfluous: Old,舊\n"));
    EXPECT_TRUE(Reported("zh_Hant: 1 missing, 1 superfluous"));
    Write("texts/zh_Hant/a.csv", "key,zh_Hant\nYes,是\nNo,不用");
    // A whole new file without a translation is listed as missing but does not fail the run,
    // unlike the gap in a file that has been started.
    Write("texts/new.csv", "key,en\nFresh,Fresh");
    EXPECT_TRUE(Run({"--texts", content})) << report;
    EXPECT_TRUE(Reported("texts/zh_Hant/new.csv: missing: Fresh,Fresh"));
    // German is asked for by name here, and this test has written no German texts, so the run
    // fails.
    EXPECT_FALSE(Run({"--texts", content, "de"}));
}

TEST_F(ContentBuild, TheGamesOwnLanguagesAreComplete) {
    // This reads the real content and not a test tree, so a new English text can fail it until the
    // translations follow.
    EXPECT_TRUE(Run({"--texts", SourceRoot() + "/content"})) << report;
}

TEST_F(ContentBuild, ATranslationRebuildsOnlyTheLevelThatItBelongsTo) {
    const std::string square =
        "<svg viewBox='-180 -324 1440 2160'><rect id='a' x='500' y='700' width='99' height='99'/></svg>";
    for (const std::string level : {"01_den", "02_hut"}) {
        Write("levels/decode/" + level + ".svg", square);
        Write("levels/decode/" + level + ".scene", "goal a\n  en: Where?\nsolution: tap a");
    }
    ASSERT_TRUE(Build()) << report;
    // The key is the path of the level followed by its goal, so it touches 02_hut and leaves
    // 01_den alone.
    Write("texts/de/levels/decode.csv", "key,de\ndecode/02_hut/a,Wo?");
    ASSERT_TRUE(Build()) << report;
    EXPECT_TRUE(Reported("2 built, 1 up to date")) << "the level and the language files";
    const std::string tips = ReadBundle("cloud/levels_bytes/decodelevel_02_hut.vexel3d")["tips"];
    EXPECT_NE(tips.find(R"({"type":"German","contexts":[{"name":"a","context":"Wo?"}]})"), tips.npos) << tips;
}

TEST_F(ContentBuild, AFolderThatNobodyKnowsHasTheScenesOfANewMode) {
    Write("levels/picnic/01_blanket.svg",
          "<svg viewBox='-180 -324 1440 2160'><rect id='a' x='500' y='700' width='99' height='99'/></svg>");
    Write("levels/picnic/01_blanket.scene", "goal a\n  en: Where?\nsolution: tap a");
    ASSERT_TRUE(Build()) << report;
    const std::string level = ReadBundle("DefaultRes/AssetBundles/picnic/picniclevel_01_blanket.vexel3d")["config"];
    EXPECT_NE(level.find(R"("goalItem":true)"), level.npos) << level;
    EXPECT_FALSE(Read("DefaultRes/Images/picnic/picnicshowing_01_blanket.png").empty());
}

TEST_F(ContentBuild, LanguageFilesFallBackToEnglishAndNameTheTargets) {
    // Longer than 255, so its length does not fit into one byte of the language file.
    const std::string longText(300, 'x');
    // This one text has Windows line ends, a comment line, doubled quotes, a comma inside quotes
    // and a backslash with an n, which must come out as a real line break.
    Write("texts/a.csv", "key,en\r\n# a comment\r\nYes,Yes\r\nSay,\"\"\"Hi\"\", you\\nthere\"\r\n");
    Write("texts/de/any.csv", "key,de\nYes,Ja\nObj_t1,Apfel");
    Write("texts/pl/a.csv", "key,pl\nYes,A w „O to” i\u00A0tu");
    Write("texts/b.csv", "key,en\nLong," + longText);
    // The data-name gives the English name only. The German one belongs to the emoji.
    Write("levels/findobj/01.svg", Level("<text id='key' data-name='Key' x='500' y='900'>🗝️</text>"));
    ASSERT_TRUE(Build()) << report;

    EXPECT_EQ(ParseLanguageFile(Read("Resources/VexelI18n/i18n.bytes"))["ChineseTraditional"], "繁體中文");
    auto english = ParseLanguageFile(Read("Resources/VexelI18n/English.bytes"));
    auto german = ParseLanguageFile(Read("Resources/VexelI18n/German.bytes"));
    EXPECT_EQ(german["Yes"], "Ja");
    EXPECT_EQ(german["Say"], "\"Hi\", you\nthere");
    EXPECT_EQ(german["Long"], longText);
    EXPECT_EQ(english["Obj_t1"], "Red apple");
    // A name in the texts comes before the one that the target would otherwise have, as "Eule"
    // still shows for t0.
    EXPECT_EQ(german["Obj_t1"], "Apfel");
    EXPECT_EQ(german["Obj_t0"], "Eule");
    EXPECT_EQ(english["Obj_key"], "Key");
    EXPECT_EQ(german["Obj_key"], "Alter Schlüssel");
    // One-letter words and "w" bind to the word after them, even behind an opening quote, and a
    // space that is already unbreakable stays. The space after "to”" is an ordinary one.
    EXPECT_EQ(ParseLanguageFile(Read("Resources/VexelI18n/Polish.bytes"))["Yes"], "A\u00A0w\u00A0„O\u00A0to” i\u00A0tu")
        << "a short word leans on the next";
}

TEST_F(ContentBuild, TranslationsKeepThePlaceholdersAndTagsOfTheEnglish) {
    // The good rows show what is allowed: placeholders may change places, a lone "<" or ">" is no
    // tag, and an empty translation falls back to English without a complaint.
    Write("texts/a.csv", "key,en\nOrder,<b>{0}</b> of {1:d2}\nLess,a < b\nNone,{0}");
    Write("texts/de/a.csv", "key,de\nOrder,{1:d2}: <b>{0}</b>\nLess,a > b\nNone,");
    ASSERT_TRUE(Build()) << report;

    // Placeholders must agree in number and format, and tags in their full text. The message lists
    // them sorted, so "</color>" comes before "<color=rot>" although it closes it.
    const struct {
        std::string key, english, german, message;
    } cases[]{
        {"Lost", "{0} of {1}", "{0}", "Lost has {0}, but {0} {1} in English"},
        {"Added", "Yes", "Ja {0}", "Added has {0}, but no placeholder or tag in English"},
        {"Twice", "{0}", "{0} {0}", "Twice has {0} {0}"},
        {"Format", "{0:d2}", "{0}", "Format has {0}"},
        {"Brace", "{0}", "{0} }", "Brace has {0} }"},
        {"Open", "<b>Yes</b>", "<b>Ja", "Open has <b>"},
        {"Colour", "<color=red>No</color>", "<color=rot>Nein</color>", "Colour has </color> <color=rot>"},
    };
    std::string english = "key,en\n", german = "key,de\n";
    for (const auto& row : cases) {
        english += row.key + "," + row.english + "\n";
        german += row.key + "," + row.german + "\n";
    }
    Write("texts/b.csv", english);
    Write("texts/de/b.csv", german);
    EXPECT_FALSE(Build());
    for (const auto& row : cases)
        EXPECT_TRUE(Reported(row.message)) << row.key;
}

TEST_F(ContentBuild, SpritesLieWhereTheAtlasSaysWithTheirEdgesRepeated) {
    // Each sprite has its own red, so a pixel tells which sprite it belongs to.
    const std::map<std::string, int> reds{{"big", 10}, {"huge", 20}, {"small", 30}};
    Write("art/ui/icons/big.svg", Square(1200, "rgb(10,0,0)"));
    // The largest size allowed: 2044 with two repeated pixels on either side makes 2048.
    Write("art/ui/icons/huge.svg", Square(2044, "rgb(20,0,0)"));
    Write("art/ui/icons/small.svg", Square(30, "rgb(30,0,0)", "data-border='1 2 3 4'"));
    ASSERT_TRUE(Build()) << report;

    const Json atlas = Json::Parse(Read("Resources/ui/icons.atlas")).value();
    ASSERT_EQ(atlas["pages"].Items().size(), 2u);
    ASSERT_EQ(atlas["sprites"].Items().size(), 3u);
    // The sprites are listed by name, so the small one, which has the border, is last.
    EXPECT_EQ(atlas["sprites"].At(2)["border"].Dump(), "[1,2,3,4]");
    for (const Json& sprite : atlas["sprites"].Items()) {
        Picture page = Decode(Read("Resources/ui/" + atlas["pages"].At(sprite["page"].AsInt()).AsString()));
        const int x = sprite["x"].AsInt(), y = sprite["y"].AsInt(), size = sprite["width"].AsInt();
        // Both points lie two pixels outside the sprite, one beyond the upper left corner and one
        // beyond the lower right. The last pixel inside is size - 1, so size + 1 is the second one
        // after it. Width serves for both directions because the sprites are square.
        for (const int along : {-2, size + 1})
            EXPECT_EQ(page.At(x + along, y + along)[0], reds.at(sprite["name"].AsString()));
    }

    // Without the huge sprite one page is enough, and the page that is no longer needed must not
    // stay behind.
    std::filesystem::remove(content / "art/ui/icons/huge.svg");
    ASSERT_TRUE(Build());
    EXPECT_FALSE(Has("Resources/ui/icons.1.png"));
}

} // namespace
} // namespace vistrel
