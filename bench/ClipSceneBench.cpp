/*
 * Measures a clip scene in two ways: one frame of a crowded scene, and the opening of the shipped
 * decode level with the largest bundle. The crowded scene is built in memory and compared with one
 * of as many default clips, so the difference is what scripts, layout and animation cost. The
 * opening is compared with merely decoding every entry of the same bundle.
 */
#include "Bench.h"

#include "core/config/ConfigurationManager.h"
#include "core/content/ResourcesUtils.h"
#include "engine/base/Time.h"
#include "engine/data/Files.h"
#include "engine/ui/Canvas.h"
#include "modes/finding/decode/UISeventhModeWindow.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/format/SceneLevel.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

using namespace scenes;

constexpr int clipCount = 500;

// Each waits for a click and a hold, and for one thing that is tested in every frame. One in five is animated.
ClipInfo BusyClip(int id) {
    // The remainder by 3 picks the wait: clip 7 gets the contact check, with clip 8 as its
    // partner. The partner's id wraps round, so clip 500 is paired with clip 1.
    const ConditionTrigger waits[] = {
        {condition::StateCheck{{{{{id % clipCount + 1, CompareType::Equals, 7}}}}}},
        {condition::ContactCheck{{{{id, id % clipCount + 1}}}}},
        {condition::DurationTime{1}},
    };
    const ZuEvent polled{ActionType::None, {waits[id % 3]}, {}, {{result::ChangeColor{id, Color::White()}}}};
    const Clause clause{.events = {{ActionType::Click}, {ActionType::Touch}, polled}};
    // A grid of 25 columns, 40 apart, which leaves gaps of 10 between clips of 30. Clip 27 stands
    // at (80, 40).
    ClipInfo clip{.size = {30, 30},
                  .position = {id % 25 * 40.f, id / 25 * 40.f},
                  .triggerInfo = TriggerInfo{.id = id, .loopLogic = true, .clauses = {clause}}};
    if (id % 5 == 0)
        clip.clipAnimations = {{anim::Rotate{{{.autoPlay = true}}, {0, 0, 10}}}};
    return clip;
}

template <bool scripted> void StepScene(benchmark::State& state) {
    // Declared before the app and so destroyed after it: the scene is given this host and must not
    // outlive it.
    struct Host : SceneHost {
    } host;
    BenchApp app;
    SceneLevel level{.pages = {{}}};
    for (int id = 1; id <= clipCount; ++id)
        level.pages[0].clipInfos.push_back(scripted ? BusyClip(id) : ClipInfo{});
    Canvas::Create().GetNode().AddChild("layers").Add<ClipScene>(dialects::decode, host).Build(level, {});
    for (auto _ : state)
        app.Frame();
}

// The shipped level with the largest bundle.
LevelContextData LargestLevel() {
    constexpr const char* group = ResourcesUtils::GroupType_Decode;
    // Pairs compare by size first, so the maximum carries its level along. Levels whose bundle
    // cannot be read are passed over, but at least one must be readable, as the pointer starts out
    // null.
    std::pair<size_t, const NormalLevelConfig*> largest;
    for (const DecodeChapterConfig& chapter : ConfigurationManager::I().decodeConfig)
        for (const NormalLevelConfig& level : chapter.levels) {
            const std::string name = ResourcesUtils::GetLevelAssetCompletelyName(level.assetName, group);
            if (const auto bytes = files::Read(ResourcesUtils::GetLevelStreamingPathByName(name, group)))
                largest = std::max(largest, {bytes->size(), &level});
        }
    return {.levelID = largest.second->levelID, .assetName = largest.second->assetName};
}

// From the tap until the scene stands behind the loading screen, whose bar then runs for its fixed time. The frames
// that the reader lets pass count as they would on a screen.
void OpenDecodeLevel(benchmark::State& state) {
    BenchApp app;
    app.app->Start();
    for (int frame = 0; frame < 60; ++frame)
        app.Frame();
    // Found before the loop, because it reads every bundle and would swamp the figure.
    const LevelContextData level = LargestLevel();
    UICenterMasterManager& windows = UICenterMasterManager::I();
    for (auto _ : state) {
        const double startOfFrames = Time::UnscaledNow();
        const double work = SecondsOf([&] {
            windows.ShowWindow(WindowID_SeventhMode, level);
            // The scene has no pages until the level has been read, so their arrival ends the
            // measurement.
            while (windows.GetGameWindowScript<UISeventhModeWindow>(WindowID_SeventhMode)->Scene().Pages().empty())
                app.Frame();
        });
        // Adds the time the game's clock moved to the real time of the work: 80 ms of work while
        // the clock moved by 50 ms counts as 130 ms.
        state.SetIterationTime(work + Time::UnscaledNow() - startOfFrames);
    }
}

void OnlyDecodePictures(benchmark::State& state) {
    constexpr const char* group = ResourcesUtils::GroupType_Decode;
    BenchApp app;
    app.app->Start();
    for (int frame = 0; frame < 60; ++frame)
        app.Frame();
    const std::string name = ResourcesUtils::GetLevelAssetCompletelyName(LargestLevel().assetName, group);
    // Opened once, outside the loop, so that only the decoding is timed.
    const BundlePtr bundle = Bundle::Open(ResourcesUtils::GetLevelStreamingPathByName(name, group));
    for (auto _ : state)
        for (const Bundle::Entry& entry : bundle->Entries())
            benchmark::DoNotOptimize(Pixels::Decode(entry.bytes));
}

const Comparison
    stepping({.name = "ClipSceneStep", .run = StepScene<true>, .baseline = StepScene<false>, .maxMillis = 0.5});
const Comparison opening({.name = "ClipSceneOpen",
                          .run = OpenDecodeLevel,
                          .baseline = OnlyDecodePictures,
                          .maxMillis = 250,
                          .timesItself = true});

} // namespace
} // namespace vistrel
