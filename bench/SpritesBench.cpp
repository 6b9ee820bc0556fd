#include "Bench.h"
#include "engine/base/Random.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

#include <SDL.h>

namespace vistrel {
namespace {

constexpr int spriteCount = 2000;
constexpr int spritesPerRun = 100; // then the other page has its turn
constexpr int pageSide = 512;
constexpr float spriteSide = 16;

struct Placed {
    int page;
    Rect area;
    Vec2 position;
    float degrees;
};

std::vector<Placed> Scatter() {
    std::vector<Placed> sprites;
    for (int i = 0; i < spriteCount; ++i) {
        const Vec2 corner = Vec2{Random::Value(), Random::Value()} * (pageSide - spriteSide);
        sprites.push_back({i / spritesPerRun % 2,
                           {corner, corner + Vec2{spriteSide, spriteSide}},
                           {Random::Range(-500.f, 500.f), Random::Range(-900.f, 900.f)},
                           i % 2 ? Random::Range(0.f, 360.f) : 0});
    }
    return sprites;
}

Pixels Page() {
    return {pageSide, pageSide, std::vector<uint8_t>(pageSide * pageSide * 4, 200)};
}

// Both sides draw into an unseen window of the design's size. Reading a pixel back waits until they have finished.
template <class DrawFrame> void Measure(benchmark::State& state, SDL_Renderer* sdl, DrawFrame drawFrame) {
    const auto finishFrame = [&] {
        constexpr SDL_Rect corner{0, 0, 1, 1};
        uint32_t pixel = 0;
        drawFrame();
        SDL_RenderReadPixels(sdl, &corner, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof pixel);
    };
    finishFrame();
    for (auto _ : state)
        finishFrame();
}

SDL_Renderer* OpenScreen() {
    setenv("SDL_VIDEODRIVER", "offscreen", true);
    Display::Replace(std::make_unique<Display>("", Screen::designSize));
    unsetenv("SDL_VIDEODRIVER");
    Renderer::I();
    return SDL_GetRenderer(Display::I().Handle());
}

void ThroughTheScene(benchmark::State& state) {
    BenchApp app;
    SDL_Renderer* sdl = OpenScreen();
    const TexturePtr pages[] = {std::make_shared<Texture>(Page()), std::make_shared<Texture>(Page())};
    Node& canvas = Canvas::Create().GetNode();
    for (const Placed& placed : Scatter()) {
        Node& node = canvas.AddChild("Sprite");
        node.SetPosition(placed.position);
        node.SetRotation(placed.degrees);
        Image& image = node.Add<Image>();
        image.sprite = std::make_shared<Sprite>("", pages[placed.page], placed.area);
        image.SetNativeSize();
    }
    Measure(state, sdl, [&] {
        app.Frame();
        Renderer::I().ForgetScreen();
        Renderer::I().DrawScene();
    });
}

void StraightToSdl(benchmark::State& state) {
    BenchApp app;
    SDL_Renderer* sdl = OpenScreen();
    SDL_Texture* pages[2];
    for (SDL_Texture*& page : pages) {
        page = SDL_CreateTexture(sdl, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, pageSide, pageSide);
        SDL_UpdateTexture(page, nullptr, Page().rgba.data(), pageSide * 4);
        SDL_SetTextureBlendMode(page, SDL_BLENDMODE_BLEND);
        SDL_SetTextureScaleMode(page, SDL_ScaleModeLinear);
    }
    std::vector<SDL_Vertex> vertices;
    for (const Placed& placed : Scatter()) {
        const float angle = Radians(placed.degrees);
        const Affine turn{{std::cos(angle), std::sin(angle)}, {-std::sin(angle), std::cos(angle)}, placed.position};
        for (const Vec2 corner : {Vec2{-1, 1}, {1, 1}, {1, -1}, {-1, 1}, {1, -1}, {-1, -1}}) {
            const Vec2 pixel = turn.Point(corner * (spriteSide / 2)) * Vec2{1, -1} + Screen::designSize / 2;
            const Vec2 uv = (placed.area.Center() + corner * Vec2{1, -1} * (spriteSide / 2)) / pageSide;
            vertices.push_back({{pixel.x, pixel.y}, {255, 255, 255, 255}, {uv.x, uv.y}});
        }
    }
    Measure(state, sdl, [&] {
        SDL_SetRenderDrawColor(sdl, 255, 255, 255, 255);
        SDL_RenderClear(sdl);
        for (int run = 0; run < spriteCount / spritesPerRun; ++run)
            SDL_RenderGeometry(sdl, pages[run % 2], &vertices[run * spritesPerRun * 6], spritesPerRun * 6, nullptr, 0);
    });
}

const Comparison sprites({.name = "2000 sprites", .run = ThroughTheScene, .baseline = StraightToSdl, .maxRatio = 1.15});

} // namespace
} // namespace vistrel
