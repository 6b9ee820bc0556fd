#include "engine/data/Files.h"
#include "engine/io/Resources.h"
#include "engine/text/Fonts.h"
#include "engine/text/RichText.h"
#include "engine/text/TextLayout.h"
#include "engine/text/Unicode.h"
#include "engine/ui/Label.h"
#include "support/GameTest.h"

#include <filesystem>
#include <set>

namespace vistrel {
namespace {

class TextTest : public GameTest {
public:
    Label& MakeLabel(std::string text, Vec2 box = {2000, 200}) {
        Node& node = Scene::Root().AddChild("label");
        node.SetSize(box);
        Label& label = node.Add<Label>();
        label.SetText(std::move(text));
        return label;
    }

    Label& MakeWrapped(std::string text, Vec2 box) {
        Label& label = MakeLabel(std::move(text), box);
        label.style.wrap = true;
        label.style.align = TextAlign::Start;
        return label;
    }

    // The graphemes, by index, with which the lines after the first begin.
    static std::vector<int> LineStarts(Label& label) {
        std::vector<int> starts;
        const std::vector<Vec2>& carets = label.Layout().Carets();
        for (size_t i = 1; i < carets.size(); ++i)
            if (carets[i].y != carets[i - 1].y)
                starts.push_back(static_cast<int>(i));
        return starts;
    }
};

TEST_F(TextTest, TagsAreTakenOutAndAllElseStays) {
    const std::pair<const char*, const char*> cases[] = {
        {"<color=#F00>a</color><size=9>b</size><B>c</B>", "abc"},
        {"<color=\"red\">open", "open"},
        {"1 < 2 <<b>> <i>x</i>", "1 < 2 <> <i>x</i>"},
        {"<color=nope>a</color>", "<color=nope>a</color>"},
        {"<size=-1><size=1e9><size=", "<size=-1><size=1e9><size="},
        {"a\xFF", "a\uFFFD"},
    };
    for (const auto& [written, shown] : cases)
        EXPECT_EQ(unicode::ToUtf8(RichText::Parse(written, {}).letters), shown);
    EXPECT_EQ(RichText::Parse("<b>", {.richText = false}).letters, u"<b>");
}

TEST_F(TextTest, TagsNestAndShareTheBaseline) {
    const auto& glyphs = MakeLabel("a<color=red>b<size=80><color=blue>c</color>d</color>e</size>中").Layout().Glyphs();
    ASSERT_EQ(glyphs.size(), 6u);
    const std::optional<Color> red = Color::Parse("red"), blue = Color::Parse("blue"), none;
    const std::pair<std::optional<Color>, float> looks[] = {{none, 40}, {red, 40},  {blue, 80},
                                                            {red, 80},  {none, 80}, {none, 40}};
    for (size_t i = 0; i < glyphs.size(); ++i) {
        EXPECT_EQ(std::pair(glyphs[i].look.color, glyphs[i].look.size), looks[i]) << i;
        EXPECT_EQ(glyphs[i].position.y, glyphs[0].position.y);
    }
}

TEST_F(TextTest, EachScriptFindsItsFont) {
    const std::pair<const char*, const char*> cases[] = {
        {"Łódź1ğế", "Main"},      {"Привет", "Sans"}, {"Επόμενο", "Sans"},   {"مرحبا،", "Arabic"},
        {"שלום", "Hebrew"},       {"สวัสดี", "Thai"},   {"你好！", "CJK"},     {"ひらカナ한글", "CJK"},
        {"हिन्दी।", "Devanagari"}, {"✓★", "Symbols"},  {"🦉⭐❤️🏛1️⃣", "Emoji"},
    };
    for (const auto& [text, font] : cases) {
        const auto& glyphs = MakeLabel(text).Layout().Glyphs();
        EXPECT_FALSE(glyphs.empty());
        for (const TextLayout::Glyph& glyph : glyphs) {
            EXPECT_EQ(glyph.font, Fonts::I().Find(font)) << text;
            EXPECT_NE(glyph.id, 0u) << text;
        }
    }
    EXPECT_EQ(MakeLabel("👨‍👩‍👧🇯🇵👍🏽").Layout().Glyphs().size(), 3u);
}

TEST_F(TextTest, FontsAreOpenedOnlyWhenNeeded) {
    MakeLabel("Level 12: well done!\nNext").Layout();
    EXPECT_EQ(Fonts::I().OpenedCount(), 1u);
    MakeLabel("مرحبا 🦉").Layout();
    EXPECT_EQ(Fonts::I().OpenedCount(), 3u);
}

TEST_F(TextTest, HanFormsFollowTheLanguage) {
    Label& label = MakeLabel("骨");
    std::set<uint32_t> forms;
    for (const char* language : {"zh", "zh_Hant", "ja"}) {
        Fonts::I().SetLanguage(language);
        forms.insert(label.Layout().Glyphs().at(0).id);
    }
    EXPECT_EQ(forms.size(), 3u);
}

TEST_F(TextTest, ArabicJoinsAcrossTags) {
    const auto ids = [&](const char* text) {
        std::vector<uint32_t> result;
        for (const TextLayout::Glyph& glyph : MakeLabel(text).Layout().Glyphs())
            result.push_back(glyph.id);
        return result;
    };
    EXPECT_NE(ids("سلم"), ids("س ل م"));
    EXPECT_EQ(ids("سلم"), ids("س<color=red>ل</color>م"));
}

TEST_F(TextTest, RightToLeftLinesAreOrderedOneByOne) {
    Label& label = MakeWrapped("אבג 12 דהו זחט", {170, 400});
    ASSERT_EQ(LineStarts(label), std::vector{7});
    const std::vector<Vec2>& carets = label.Layout().Carets();
    EXPECT_NEAR(carets[0].x, 170, 0.01);
    EXPECT_NEAR(carets[7].x, 170, 0.01);
    EXPECT_GT(carets[1].x, carets[2].x);
    EXPECT_LT(carets[5].x, carets[6].x) << "digits still run to the right";
    EXPECT_LT(carets[6].x, carets[3].x);
}

TEST_F(TextTest, TheDirectionComesFromTextLanguageOrStyle) {
    Label& mixed = MakeLabel("Vistrel لعبة");
    EXPECT_FALSE(mixed.Layout().IsRightToLeft());
    Fonts::I().SetLanguage("ar");
    EXPECT_TRUE(mixed.Layout().IsRightToLeft());
    EXPECT_FALSE(MakeLabel("3 / 12").Layout().IsRightToLeft());
    mixed.style.direction = TextDirection::LeftToRight;
    EXPECT_FALSE(mixed.Layout().IsRightToLeft());
}

TEST_F(TextTest, LinesBreakWhereTheScriptAllows) {
    const struct {
        const char* text;
        float width;
        std::vector<int> starts;
    } cases[] = {
        {"one two three", 170, {8}},     {"a\n\nb\r\n", 500, {2, 3, 5}}, {"ภาษาไทยภาษาไทย", 205, {7}},
        {"你好世界。再见", 170, {2, 5}}, {"숨은 그림을", 150, {3}},      {"大きな虫めがねを使おう", 210, {3, 8}},
    };
    for (const auto& [text, width, starts] : cases)
        EXPECT_EQ(LineStarts(MakeWrapped(text, {width, 900})), starts) << text;
}

TEST_F(TextTest, WordsStayWholeAtTheEndOfALine) {
    // A bar stands wherever a line may begin.
    for (const std::string text : {
             "Vistrel을 |열고 |10분 |쉬어요",
             "用|放大镜|点击",
             "完成|第12关，|获得|3颗|星星",
             "用|放大鏡|解鎖|第3關",
             "แตะ|แว่นขยาย|เพื่อ|ปลดล็อก",
             "ถ้า|หาไม่เจอ |ความคืบหน้า",
             "Kot |w\u00A0butach |i\u00A0pies",
         }) {
        std::u16string shown = unicode::ToUtf16(ReplaceAll(text, "|", ""));
        std::vector<int> places = unicode::LineBreaks(shown);
        for (; !places.empty(); places.pop_back())
            if (places.back() > 0 && places.back() < std::ssize(shown))
                shown.insert(places.back(), u"|");
        EXPECT_EQ(unicode::ToUtf8(shown), text);
    }
}

TEST_F(TextTest, ALongTextShrinksAndThenEndsInAnEllipsis) {
    Label& label = MakeLabel("Einstellungen speichern");
    const float width = label.PreferredWidth();
    const struct {
        float share, size;
        bool truncated;
    } cases[] = {{1, 40, false}, {0.81f, 32, false}, {0.61f, 24, false}, {0.4f, 24, true}};
    for (const auto& [share, size, truncated] : cases) {
        label.GetNode().SetSize({width * share, 40});
        EXPECT_NEAR(label.Layout().FittedSize(), size, 0.01) << share;
        EXPECT_EQ(label.IsTruncated(), truncated) << share;
        EXPECT_LE(label.Layout().Bounds().Size().x, width * share + 0.1f);
        EXPECT_EQ(label.PreferredWidth(), width);
    }
    EXPECT_EQ(label.Layout().Glyphs().back().id, MakeLabel("…").Layout().Glyphs().at(0).id);

    label.style.fit = false;
    EXPECT_FALSE(label.IsTruncated());
    EXPECT_NEAR(label.Layout().Bounds().Size().x, width, 0.01);
}

TEST_F(TextTest, AWrappedTextShrinksRatherThanSplitAWord) {
    Label& label = MakeWrapped("Geschwindigkeit", {250, 300});
    EXPECT_EQ(label.Layout().LineCount(), 1);
    label.GetNode().SetWidth(120);
    EXPECT_EQ(label.Layout().LineCount(), 2);
    EXPECT_FALSE(label.IsTruncated());
    label.GetNode().SetHeight(30);
    EXPECT_EQ(label.Layout().LineCount(), 1);
    EXPECT_TRUE(label.IsTruncated());
}

TEST_F(TextTest, ThePreferredSizeHoldsTheTextEvenBeforeWaking) {
    Node& node = Make(R"({"active": false, "size": [300, 10],
        "Label": {"text": "Find all the hidden things in this room", "size": 48, "wrap": true, "align": "left"}})");
    Label& label = *node.Get<Label>();
    EXPECT_GT(label.PreferredWidth(), 600);
    node.SetHeight(label.PreferredHeight());
    EXPECT_EQ(label.Layout().FittedSize(), 48);
    EXPECT_GE(label.Layout().LineCount(), 3);
    EXPECT_FLOAT_EQ(label.Layout().Bounds().Size().y, node.Size().y);
}

TEST_F(TextTest, OddTextsAndBoxesDoNoHarm) {
    for (const char* text : {"", "\n", " ", "\u0301", "\u202E\u200D\t\x01", "\xF0\x9F", "<b></b>", "\U0010FFFF لا"})
        for (const Vec2 box : {Vec2{0, 0}, Vec2{1, 1}, Vec2{-5, 50}}) {
            Label& label = MakeWrapped(text, box);
            label.style.align = TextAlign::Center;
            EXPECT_GE(label.Layout().LineCount(), 1);
            EXPECT_TRUE(std::isfinite(label.PreferredSize().Length()));
        }
}

TEST_F(TextTest, OtherFontsStandInForMissingAndBrokenOnes) {
    const std::string fonts = dataFolder + "/Resources/Fonts";
    files::MakeFolder(fonts);
    std::filesystem::create_symlink(*Resources::I().FilePath("Fonts/Sans"), fonts + "/Sans.ttf");
    std::filesystem::create_symlink(*Resources::I().FilePath("ui"), fonts + "/Main.ttf");
    Folders::I().content = dataFolder;
    Resources::I().Reload();
    ExpectError("Main.ttf is broken");
    ExpectError("Fonts/Fancy is missing");

    for (const char* font : {"Main", "Fancy"}) {
        Label& label = MakeLabel("Hello");
        label.style.font = font;
        EXPECT_EQ(label.Layout().Glyphs().at(4).font, Fonts::I().Find("Sans"));
    }
}

} // namespace
} // namespace vistrel
