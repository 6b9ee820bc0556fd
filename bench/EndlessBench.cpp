/*
 * Measures the endless mode in two comparisons: packing pictures onto a board, and a whole frame
 * of the running game. Pack runs with the same settings but for the board's width, once at full
 * width and once as wide as the design screen. BoardFrame and MenuFrame each bring the app to
 * their own screen and then share RunFrames, so they differ only in what is shown and in the
 * action before each frame. All setup comes before the loop over state and is not timed.
 */
#include "Bench.h"

#include "core/base/SystemDefine.h"
#include "engine/base/Random.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Screen.h"
#include "engine/script/Pilot.h"
#include "modes/challenge/ChallengeCommands.h"
#include "modes/challenge/endless/InfiniteGameWindow.h"
#include "modes/challenge/endless/SpawnItem.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::challenge {
namespace {

// As on the later boards, which are the fuller ones.
constexpr RectangleArrangeNew::Settings tightBoard{.regionSize = {4320, 1530},
                                                   .refreshCount = 70,
                                                   .intervalPixel = 25,
                                                   .paddingPixel = 10,
                                                   .rejectCount = 100,
                                                   .mergedThreshold = 30};

void Pack(benchmark::State& state, float width) {
    BenchApp app;
    std::vector<SpritePtr> pictures;
    // Made before the timing starts, so that each pass packs the same 150 pictures and making them
    // costs nothing.
    for (int i = 0; i < 150; ++i)
        pictures.push_back(std::make_shared<Sprite>(
            Sprite{.area = {{}, {Random::Range(70, 180) * 1.f, Random::Range(70, 180) * 1.f}}}));
    RectangleArrangeNew::Settings settings = tightBoard;
    settings.regionSize.x = width;
    for (auto _ : state)
        benchmark::DoNotOptimize(RectangleArrangeNew::Arrange(pictures, settings));
}

const Comparison packing({.name = "EndlessPacking",
                          .run = [](benchmark::State& state) { Pack(state, tightBoard.regionSize.x); },
                          .baseline = [](benchmark::State& state) { Pack(state, Screen::designSize.x); },
                          .maxMillis = 16});

// A frame with its triangles, but without the rasteriser.
void RunFrames(benchmark::State& state, BenchApp& app, const Action& beforeFrame) {
    DrawList list;
    for (auto _ : state) {
        Invoke(beforeFrame);
        app.Frame();
        FillDrawList(list);
    }
}

// The worst case: the board is being dragged, so every thing on it shakes.
void BoardFrame(benchmark::State& state) {
    constexpr int endlessGuide = 2;
    BenchApp app;
    Pilot pilot;
    app.app->Start();
    pilot.Wait(1);
    SystemDefine::WriteTutorial(endlessGuide);
    UICenterMasterManager::I().ShowWindow(WindowID_FifthMode);
    FindEndlessThings(pilot, 1);
    auto& game = *UICenterMasterManager::I().GetGameWindowScript<InfiniteGameWindow>(WindowID_FifthMode);
    // Only the things already on the board are shaken, and the shaking is started once, not in
    // every frame.
    std::ranges::for_each(game.Items(), &SpawnItem::StartShake);
    // Tops up the clock once fewer than 20 seconds are left, so that the round does not end
    // however many frames are measured.
    RunFrames(state, app, [&game] {
        if (game.SecondsLeft() < 20)
            game.AddTime2Timer(100);
    });
}

void MenuFrame(benchmark::State& state) {
    BenchApp app;
    app.app->Start();
    Pilot().Wait(1);
    RunFrames(state, app, {});
}

const Comparison frame({.name = "EndlessFrame", .run = BoardFrame, .baseline = MenuFrame, .maxMillis = 2});

} // namespace
} // namespace vistrel::challenge
