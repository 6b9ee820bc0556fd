#include "Bench.h"
#include "core/content/DownloadManager.h"
#include "core/content/ResourcesUtils.h"
#include "core/content/TextureManager.h"
#include "core/content/TexturePool.h"
#include "engine/base/Workers.h"
#include "engine/data/Files.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

namespace vistrel {
namespace {

constexpr const char* group = ResourcesUtils::GroupType_FindObj;
constexpr const char* level = "04_bakery";
constexpr size_t leastPictures = 12;
constexpr int previewCount = 60;
constexpr int rowsOnScreen = 8;

// The pictures reach the graphics card when they are first drawn, so that belongs to the time. The screen is small,
// since filling it without a graphics card would outweigh all else.
Node& OpenCanvas() {
    Screen::I().pixelSize = Screen::designSize / 4;
    Node& canvas = Canvas::Create().GetNode();
    // The first sprite makes the driver compile its shaders, which in the game the menu has done.
    canvas.AddChild("First").Add<Image>().sprite = Sprite::Load("ui/star");
    Renderer::I().Capture();
    canvas.ChildAt(0).DestroyNow();
    return canvas;
}

// From the tap to the first picture of the level. The frames that the reader lets pass take no time here.
void OpenLevel(benchmark::State& state) {
    BenchApp app;
    Node& canvas = OpenCanvas();
    for (auto _ : state) {
        bool answered = false;
        const auto show = [&](const SpriteList& sprites, auto) {
            for (const SpritePtr& sprite : sprites)
                canvas.AddChild(sprite->name).Add<Image>().sprite = sprite;
            answered = true;
            if (sprites.size() < leastPictures)
                state.SkipWithError("the level has too few pictures");
        };
        TextureManager::I().GetLevelAsset_FindObj(canvas, level, show)->StartDownload();
        while (!answered)
            app.Frame();
        Renderer::I().Capture();
        canvas.DestroyChildren();
        ResourcesUtils::ClearAssetDic();
    }
}

void OnlyDecodeLevel(benchmark::State& state) {
    BenchApp app;
    const std::string path =
        ResourcesUtils::GetLevelStreamingPathByName(ResourcesUtils::GetLevelAssetCompletelyName(level, group), group);
    const BundlePtr bundle = Bundle::Open(path);
    for (auto _ : state)
        for (const Bundle::Entry& entry : bundle->Entries())
            benchmark::DoNotOptimize(Pixels::Decode(entry.bytes));
}

// A frame of a list that is flung so hard that every frame brings a new row, or of one that stands still.
template <bool flung> void ListFrame(benchmark::State& state) {
    BenchApp app;
    Node& canvas = OpenCanvas();
    DownloadManager::I();
    const std::string picture = files::Read(Folders::I().content + "/cloud/images/findobjshowing_01_study.png").value();
    for (int index = 0; index < previewCount; ++index)
        files::Replace(ResourcesUtils::GetSavedPathByName(Concat("findobjshowing_", index, ".png")), picture);

    int shown = 0;
    const auto scroll = [&] {
        if (canvas.ChildCount() == rowsOnScreen) {
            TexturePool::MinusReference(canvas.ChildAt(0).name, group);
            canvas.ChildAt(0).DestroyNow();
        }
        Node& row = canvas.AddChild(Concat(shown % previewCount));
        row.SetSize({512, 448});
        row.SetPosition({shown % 2 * 540.f - 270, shown / 2 % 4 * 480.f - 720});
        ++shown;
        TexturePool::AddReference(row.name, group);
        TextureManager::I().GetLevelShowingSprite(row, row.name, group, [&row](TexturePtr texture) {
            row.Add<Image>().sprite = Sprite::Whole(std::move(texture));
        });
    };
    for (int frame = 0; frame < 2 * rowsOnScreen; ++frame) {
        scroll();
        app.Frame();
        Renderer::I().Capture();
    }
    for (auto _ : state) {
        // Only a frame without a window waits for the workers.
        state.PauseTiming();
        Workers::I().WaitUntilIdle();
        state.ResumeTiming();
        if (flung)
            scroll();
        app.Frame();
        Renderer::I().Capture();
    }
}

const Comparison opening(
    {.name = "Open a level", .run = OpenLevel, .baseline = OnlyDecodeLevel, .maxMillis = 250, .byWallClock = true});
const Comparison scrolling({.name = "Frame of flung previews",
                            .run = ListFrame<true>,
                            .baseline = ListFrame<false>,
                            .maxMillis = 16,
                            .byWallClock = true});

} // namespace
} // namespace vistrel
