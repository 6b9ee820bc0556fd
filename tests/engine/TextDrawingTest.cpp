#include "engine/draw/Renderer.h"
#include "engine/text/Fonts.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

class TextDrawingTest : public GameTest {
public:
    Node& Show(std::string_view templateText) { return Make(templateText, canvas); }

    // The rectangle around all that is not white, in pixels from the middle of the screen.
    static Rect Ink() {
        const Pixels picture = Renderer::I().Capture();
        Rect ink{{1e6, 1e6}, {-1e6, -1e6}};
        const uint8_t* pixel = picture.rgba.data();
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x, pixel += 4)
                if (pixel[2] < 128) {
                    const Vec2 at{x + 0.5f - picture.width / 2, picture.height / 2 - y - 0.5f};
                    ink = {{std::min(ink.min.x, at.x), std::min(ink.min.y, at.y)},
                           {std::max(ink.max.x, at.x), std::max(ink.max.y, at.y)}};
                }
        return ink;
    }

    void DrawFrame(Label& label, float scale) {
        Frames();
        list.Reset({1080, 1920});
        list.Place({{scale, 0}, {0, scale}, {540, 960}}, 1);
        label.Draw(list);
    }

    Node& canvas = Canvas::Create().GetNode();
    DrawList list;
};

TEST_F(TextDrawingTest, WordsOfEveryScriptSitInTheMiddle) {
    Label& label = *Show(R"({"size": [600, 200], "Label": {"size": 100}})").Get<Label>();
    for (const char* word : {"Next", "Меню", "開始", "시작", "متابعة العب", "ตกลง", "कमल", "🍎"}) {
        label.SetText(word);
        const Vec2 middle = Ink().Center();
        EXPECT_NEAR(middle.x, 0, 5) << word;
        EXPECT_NEAR(middle.y, 0, 8) << word;
    }
}

TEST_F(TextDrawingTest, OutlineAndShadowGrowFromTheLetters) {
    Label& label = *Show(R"({"Label": {"text": "H", "size": 80}})").Get<Label>();
    const Rect plain = Ink();
    label.outline = {Color::Black(), 5};
    label.shadow = {Color::Black(), {0, -10}};
    const Rect grown = Ink();
    EXPECT_NEAR(grown.min.x, plain.min.x - 5, 1);
    EXPECT_NEAR(grown.max.y, plain.max.y + 5, 1);
    EXPECT_NEAR(grown.min.y, plain.min.y - 15, 1);
}

TEST_F(TextDrawingTest, ATypedTextStaysInItsField) {
    Show(R"({"size": [300, 100], "TextField": {"text": "Far too long for such a small field"}})");
    const Rect ink = Ink();
    EXPECT_GT(ink.Size().x, 200);
    EXPECT_LT(ink.max.x, 150);
}

TEST_F(TextDrawingTest, AScaleTweenUsesFewPicturesAndEndsSharp) {
    Label& label = *Show(R"({"Label": {"text": "A", "size": 60}})").Get<Label>();
    for (int frame = 0; frame <= 100; ++frame)
        DrawFrame(label, 0.5f + frame * 0.006f);
    EXPECT_LE(GlyphAtlas::I().GlyphCount(), 6u);

    DrawFrame(label, 0.5f + 100 * 0.006f);
    const auto& corners = list.Vertices();
    ASSERT_EQ(corners.size(), 4u);
    const float texels = (corners[2].uv - corners[0].uv).Length() * GlyphAtlas::pageSide;
    EXPECT_NEAR((corners[2].pixel - corners[0].pixel).Length(), texels, 0.01);
}

TEST_F(TextDrawingTest, TheAtlasStaysBounded) {
    const Font* font = Fonts::I().Find("CJK");
    size_t mostPages = 0;
    for (uint32_t glyph = 10'000; glyph < 10'120; ++glyph) {
        Frames();
        EXPECT_TRUE(GlyphAtlas::I().Find({font, glyph, 250 * GlyphAtlas::steps, 0, 0}).texture);
        mostPages = std::max(mostPages, GlyphAtlas::I().PageCount());
    }
    EXPECT_EQ(mostPages, GlyphAtlas::pageLimit + 1);
    EXPECT_LT(GlyphAtlas::I().PageCount(), mostPages);
}

} // namespace
} // namespace vistrel
