#include "engine/draw/Atlas.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/io/Resources.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/ImageMask.h"
#include "engine/ui/SpriteRenderer.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

// A row of letters for each row of pixels: red, green, blue, white, black (k) and transparent black (.).
Pixels Paint(std::vector<std::string> rows, int zoom = 1) {
    Pixels pixels{static_cast<int>(rows[0].size()) * zoom, static_cast<int>(rows.size()) * zoom};
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x) {
            const char letter = rows[y / zoom][x / zoom];
            for (const char channel : {'r', 'g', 'b'})
                pixels.rgba.push_back(letter == channel || letter == 'w' ? 255 : 0);
            pixels.rgba.push_back(letter == '.' ? 0 : 255);
        }
    return pixels;
}

SpritePtr SpriteOf(Pixels pixels) {
    return Sprite::Whole(std::make_shared<Texture>(std::move(pixels)));
}

struct Spot {
    Vec2 place; // in design units, from the middle
    std::string color;
};

// A white screen at a quarter of the design's size, and an atlas "test" with three sprites.
class Drawing : public GameTest {
public:
    static constexpr float unitsPerPixel = 4;

    Drawing() {
        Screen::I().pixelSize = Screen::designSize / unitsPerPixel;
        Resources::I().Override("test.0", Paint({"rg.rgr.ww", "bk.bkb.w.", "...rgr..."}, 40).EncodePng());
        Resources::I().Override("test", R"({"pages": ["test.0.png"], "sprites": [
            {"name": "quarters", "page": 0, "x": 0, "y": 0, "width": 80, "height": 80},
            {"name": "frame", "page": 0, "x": 120, "y": 0, "width": 120, "height": 120, "border": [40, 40, 40, 40]},
            {"name": "notched", "page": 0, "x": 280, "y": 0, "width": 80, "height": 80}]})");
        canvas = &Canvas::Create().GetNode();
    }

    void ExpectColors(const std::vector<Spot>& spots) {
        const Pixels shot = Renderer::I().Capture();
        for (const auto& [place, color] : spots) {
            const Vec2 pixel = place * Vec2{1, -1} / unitsPerPixel + Screen::I().pixelSize / 2;
            const Color seen = shot.At(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
            const Color wanted = Color::Parse(color).value();
            EXPECT_LT(std::abs(seen.r - wanted.r) + std::abs(seen.g - wanted.g) + std::abs(seen.b - wanted.b), 0.05f)
                << seen.Hex() << " instead of " << color << " at " << place.x << ", " << place.y;
        }
    }

    Node* canvas;
};

TEST_F(Drawing, TemplatesLookAsDescribed) {
    const std::string r = "#F00", g = "#0F0", b = "#00F", k = "#000", w = "#FFF";
    const std::pair<std::string, std::vector<Spot>> cases[] = {
        {R"("Image": {"color": "#FF000080"})", {{{190, 190}, "#FF7F7F"}, {{210, 0}, w}}},
        {R"("Image": {"sprite": "test/quarters"})", {{{-99, 99}, r}, {{99, 99}, g}, {{-99, -99}, b}, {{99, -99}, k}}},
        {R"("rotation": 90, "Image": {"sprite": "test/quarters", "color": "#888"})", {{{-99, 99}, "#080"}}},
        {R"("Image": {"sprite": "test/quarters", "grey": true})", {{{-99, 99}, "#4C4C4C"}, {{99, 99}, "#959595"}}},
        {R"("Image": {"sprite": "test/frame"})", {{{-180, 180}, r}, {{-130, 180}, g}, {{180, 130}, b}, {{}, k}}},
        {R"("size": [400, 40], "Image": {"sprite": "test/frame"})", {{{-190, 10}, r}, {{-150, 10}, g}, {{0, 30}, w}}},
        {R"("Image": {"sprite": "test/frame", "fillAmount": 0.5})", {{{-20, 180}, r}, {{20, 180}, w}}},
        {R"("size": [800, 400], "Image": {"sprite": "test/quarters", "preserveAspect": true})",
         {{{-180, 99}, r}, {{-220, 99}, w}}},
        {R"("size": [800, 400], "Image": {"sprite": "test/frame", "cover": true, "cornerRadius": 100})",
         {{{0, 100}, k}, {{0, 190}, g}, {{0, 220}, w}, {{-390, 190}, w}, {{-390, 0}, b}}},
        {R"("Image": {"sprite": "test/quarters", "tiled": true, "tileScale": 2})",
         {{{-160, -160}, b}, {{-80, -80}, g}, {{0, -80}, r}, {{190, 160}, b}, {{220, 160}, w}}},
        {R"("Image": {"sprite": "test/quarters", "uvOffset": [0.25, 0]})", {{{-50, 99}, g}, {{150, 99}, r}}},
        {R"("Image": {"sprite": "test/quarters", "fillAmount": 0.25, "fillMethod": "vertical", "fillReversed": true})",
         {{{-99, 110}, r}, {{-99, 90}, w}}},
        {R"("Image": {"sprite": "test/quarters", "fillAmount": 0.625, "fillMethod": "radial"})",
         {{{190, 190}, g}, {{190, -190}, k}, {{-50, -150}, b}, {{-150, -50}, w}, {{-99, 99}, w}}},
        {R"("Image": {"gradientTop": "#F00", "gradientBottom": "#00F"})", {{{0, 199}, r}, {{}, "#7F0080"}}},
        {R"("Image": {"color": "#F00"}, "children": [{"Image": {"color": "#00F", "additive": true}}])", {{{}, "#F0F"}}},
        {R"("CanvasGroup": {"alpha": 0.5}, "children": [{"Image": {"color": "#000"}, "CanvasGroup": {"alpha": 0.5}}])",
         {{{}, "#BFBFBF"}}},
        {R"("RectClip": {}, "children": [{"size": 400, "pos": [200, 200], "RectClip": {},
            "children": [{"size": 2000, "Image": {"color": "#000"}}]}])",
         {{{99, 99}, k}, {{-20, 99}, w}, {{99, 220}, w}, {{99, -20}, w}}},
        {R"("ImageMask": {}, "Image": {"sprite": "test/notched"},
            "children": [{"size": [2000, 200], "Image": {"color": "#F00"}},
                         {"size": 400, "rotation": 90, "ImageMask": {}, "Image": {"sprite": "test/notched"},
                          "children": [{"size": [100, 2000], "rotation": -90, "Image": {"color": "#00F"}}]}])",
         {{{-99, -50}, r}, {{99, -50}, w}, {{-220, 50}, w}, {{-25, 150}, b}, {{25, 150}, w}, {{25, -150}, w}}},
        {R"("children": [{"Canvas": {"sortingOrder": 1}, "Image": {"color": "#F00"}}, {"Image": {"color": "#00F"}},
                         {"active": false, "Canvas": {"sortingOrder": 2}, "Image": {}}])",
         {{{}, r}}},
    };
    for (const auto& [keys, spots] : cases) {
        SCOPED_TRACE(keys);
        Node& node = Make(Concat("{", keys.starts_with("\"size\"") ? "" : "\"size\": 400, ", keys, "}"), *canvas);
        ExpectColors(spots);
        node.DestroyNow();
    }
}

TEST_F(Drawing, TransparentPixelsLeaveNoDarkFringe) {
    Make(R"({"size": 800, "Image": {"sprite": "test/notched"}})", *canvas);
    std::vector<Spot> acrossTheEdge;
    for (float x = -20; x <= 20; x += unitsPerPixel)
        acrossTheEdge.push_back({{x, -200}, "#FFF"});
    ExpectColors(acrossTheEdge);
}

TEST_F(Drawing, FineLinesAverageOutAtAThirdOfTheirSize) {
    std::string stripes;
    for (int i = 0; i < 30; ++i)
        stripes += "wk";
    Node& node = Make(R"({"size": 80})", *canvas);
    node.Add<Image>().sprite = SpriteOf(Paint(std::vector(60, stripes)));
    ExpectColors({{{0, 0}, "#808080"}, {{4, 0}, "#808080"}});
}

TEST_F(Drawing, TextureChangesShowBeforeAndAfterTheUpload) {
    Image& image = Make(R"({"size": 400})", *canvas).Add<Image>();
    image.sprite = SpriteOf(Paint({"kk"}, 20));
    image.sprite->texture->Update(0, 0, Paint({"r"}, 20));
    ExpectColors({{{-99, 0}, "#F00"}, {{99, 0}, "#000"}});
    image.grey = true;
    ExpectColors({{{99, 0}, "#000"}});
    image.sprite->texture->Update(20, 0, Paint({"g"}, 20));
    ExpectColors({{{-99, 0}, "#4C4C4C"}, {{99, 0}, "#959595"}});
}

TEST_F(Drawing, OnePageIsOneBatchAndTheUnseenIsLeftOut) {
    Make(R"({"children": [{"Image": {"sprite": "test/quarters"}}, {"pos": [2000, 0], "Image": {}},
                          {"Image": {"sprite": "test/frame", "additive": true}}]})",
         *canvas);
    Renderer::I().Capture();
    EXPECT_EQ(Renderer::I().LastList().Batches().size(), 1u);
}

TEST_F(Drawing, CamerasShowTheirLayersInTheirOrder) {
    Camera& map = *Make(R"({"pos": [100, 0], "Camera": {"halfHeight": 9.6, "layerMask": 1, "background": "#0F0"}})")
                       .Get<Camera>();
    Camera& top = *Make(R"({"Camera": {"halfHeight": 9.6, "layerMask": 2, "depth": 1}})").Get<Camera>();
    Make(R"({"pos": [100, 0], "SpriteRenderer": {"sprite": "test/notched", "pixelsPerUnit": 10, "sortingOrder": 1}})");
    Make(R"({"pos": [100, 0], "SpriteRenderer": {"sprite": "test/quarters", "pixelsPerUnit": 10}})");
    Make(R"({"layer": 1, "SpriteRenderer": {"sprite": "test/frame"}})");
    Make(R"({"size": 300, "Image": {"color": "#F0F"}})", *canvas);
    ExpectColors({{{0, 800}, "#0F0"}, {{-300, 300}, "#FFF"}, {{300, -300}, "#000"}, {{99, 99}, "#F0F"}, {{}, "#000"}});
    EXPECT_NEAR(top.ToWorld(map.ToPixel({103, 0})).x, 3, 1e-3);

    canvas->Get<Canvas>()->camera = map;
    map.halfHeight = 20;
    Frames();
    ExpectColors({{{300, -300}, "#0F0"}, {{170, -170}, "#000"}});
}

TEST_F(Drawing, CanvasAndSafeAreaFollowTheScreen) {
    Node& safe = Make(R"({"SafeArea": {}, "Image": {"color": "#000"}})", *canvas);
    Screen::I().pixelSize = {360, 480};
    Screen::I().notchPixels.top = 25;
    Frames();
    EXPECT_EQ(safe.Size(), (Vec2{1440, 1820}));
    ExpectColors({{{710, -950}, "#000"}, {{0, 870}, "#FFF"}});
}

TEST_F(Drawing, ANodeHasAPlaceOfItsOwnInWideWindows) {
    std::vector<const Node*> nodes{&Make(R"({"anchor": "bottom-stretch", "size": [0, 300], "inset": [10, 0, 20, 0],
                                             "WidePlace": {"anchor": "right-stretch", "size": [900, 0]}})",
                                         *canvas)};
    const auto expectEdges = [&](Vec2 pixelSize, Vec2 min, Vec2 max) {
        Screen::I().pixelSize = pixelSize;
        Frames();
        for (const Node* node : nodes) {
            const Rect rect = node->WorldBounds();
            const Vec2 nodeMin = Screen::I().ToPixel(rect.min);
            const Vec2 nodeMax = Screen::I().ToPixel(rect.max);
            EXPECT_LT((nodeMin - min).Length() + (nodeMax - max).Length(), 0.1f) << pixelSize.x;
        }
    };
    expectEdges({2400, 1920}, {1500, 0}, {2400, 1920});
    nodes.push_back(&nodes[0]->Clone(*canvas));
    expectEdges({2399, 1920}, {10, 0}, {2379, 300});
    expectEdges({3413, 1920}, {2513, 0}, {3413, 1920});
}

TEST_F(Drawing, AZoomedNodeKeepsItsRoomForLargerThings) {
    for (const char* place :
         {R"("anchor": "stretch", "inset": [10, 20, 30, 40])", R"("anchor": "top", "size": [400, 300])",
          R"("anchor": "left-stretch", "pivot": [0, 1], "size": [400, 0], "inset": [0, 5, 0, 0])"}) {
        const Node& plain = Make(Concat("{", place, "}"), *canvas);
        const Node& zoomed = Make(Concat("{", place, R"(, "zoom": 1.6, "children": [{"size": 100}]})"), *canvas);
        EXPECT_LT((zoomed.WorldBounds().min - plain.WorldBounds().min).Length(), 0.001f) << place;
        EXPECT_LT((zoomed.WorldBounds().max - plain.WorldBounds().max).Length(), 0.001f) << place;
        EXPECT_NEAR(zoomed.ChildAt(0).WorldBounds().Size().x, 160 * Screen::worldPerUnit, 0.001f);
    }
}

TEST_F(Drawing, ANewEngineDrawsWhileAnOldTextureIsStillHeld) {
    const SpritePtr old = Make(R"({"Image": {"sprite": "test/frame"}})", *canvas).Get<Image>()->sprite;
    Renderer::I().Capture();
    Restart();
    Make(R"({"Image": {"color": "#00F"}})", Canvas::Create().GetNode());
    EXPECT_EQ(Renderer::I().Capture().At(540, 960).Hex(), "#0000FFFF");
}

TEST_F(Drawing, AtlasesAreKeptUntilAReloadAndSurviveMistakes) {
    const AtlasPtr atlas = Atlas::Load("test");
    EXPECT_EQ(atlas->Count(), 3);
    EXPECT_EQ(Sprite::Load("test/frame"), atlas->Find("frame"));
    EXPECT_FALSE(Sprite::Load("test/none") || Atlas::Load("none"));

    Resources::I().Override("test", R"({"pages": ["test.0.png"], "sprites": [
        {"name": "good", "width": 8, "height": 8}, {"name": "outside", "x": 355, "width": 8, "height": 8},
        {"name": "lost", "page": -1, "width": 8, "height": 8}]})");
    Resources::I().Override("torn", R"({"pages": ["gone.png"]})");
    Resources::I().Reload();
    for (const char* part : {"\"outside\"", "\"lost\"", "gone.png"})
        ExpectError(part);
    EXPECT_EQ(Atlas::Load("test")->Count(), 1);
    EXPECT_FALSE(Atlas::Load("torn"));
}

TEST_F(Drawing, ALargePictureIsDecodedOnAWorkerAndDrawnOnceItIsThere) {
    Resources::I().Override("large", Paint({"r"}, 400).EncodePng());
    Atlas::DecodeInBackground();
    const SpritePtr sprite = Sprite::Load("large");
    EXPECT_EQ(sprite->Size(), (Vec2{400, 400}));
    Make(R"({"size": [100, 100], "Image": {}})", *canvas).Get<Image>()->sprite = sprite;
    ExpectColors({{{0, 0}, "#FFF"}});
    Frames();
    ExpectColors({{{0, 0}, "#F00"}});
}

TEST(Pictures, RoundTripAndRefuseWhatIsBroken) {
    const Pixels original = Paint({"rg.", "bkw"}, 4);
    const std::string png = original.EncodePng();
    EXPECT_EQ(Pixels::Decode(png).value().rgba, original.rgba);

    // 8 x 8 of mid grey, with the shortest tables that there are.
    using namespace std::string_literals;
    const std::string oneCode = "\1"s + std::string(16, 0);
    const std::string jpeg = "\xFF\xD8\xFF\xDB\0\x43\0"s + std::string(64, 1) +
                             "\xFF\xC0\0\x0B\x08\0\x08\0\x08\1\1\x11\0\xFF\xC4\0\x14\0"s + oneCode +
                             "\xFF\xC4\0\x14\x10"s + oneCode + "\xFF\xDA\0\x08\1\1\0\0\x3F\0\x3F\xFF\xD9"s;
    EXPECT_EQ(Pixels::Decode(jpeg).value().At(7, 7).Hex(), "#808080FF");

    for (const std::string& broken : {""s, "GIF89a"s, png.substr(0, png.size() - 20), jpeg.substr(0, jpeg.size() - 3),
                                      ReplaceAll(jpeg, "\0\x08\0\x08"s, "\x10\0\x10\0"s)}) {
        std::string error;
        EXPECT_FALSE(Pixels::Decode(broken, &error));
        EXPECT_NE(error, "");
    }
    // The sanitizers watch these.
    for (const std::string& file : {png, jpeg})
        for (size_t at = 0; at < file.size(); ++at) {
            std::string damaged = file;
            damaged[at] ^= 0x85;
            Pixels::Decode(damaged);
        }
}

} // namespace
} // namespace vistrel
