/*
 * Measures playing levels: single frames, the opening of a level, and the longest frame within a
 * longer stretch of play. Each function creates its own Player, which starts the app, opens levels
 * and carries a Watcher. The functions that loop over state are timed frame by frame. The others
 * take their own time, from the Watcher or from SecondsOf, hand it to ReportSeconds and are
 * therefore registered with timesItself. Where the Watcher is used, it must be reset after the
 * setup, or the slow frames of the opening would count as well.
 */
#include "StartedBench.h"
#include "Watcher.h"

#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Files.h"
#include "modes/level/picture/FindCommands.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {
namespace {

// The ids of the find-objects levels that need no download.
std::vector<int> ShippedLevels() {
    constexpr const char* group = ResourcesUtils::GroupType_FindObj;
    std::vector<int> ids;
    // The ids are tried from 1 upwards until one has no configuration, so they must follow each
    // other without a gap: with 1, 2 and 4, level 4 would not be reached.
    for (int id = 1; const auto* level = ConfigurationManager::I().GetWebAssetConfig_FindObj(id); ++id) {
        const std::string name = ResourcesUtils::GetLevelAssetCompletelyName(level->assetName, group);
        if (files::Exists(ResourcesUtils::GetLevelStreamingPathByName(name, group)))
            ids.push_back(id);
    }
    return ids;
}

class Player : public StartedBench {
public:
    Player() { SystemDefine::WriteTutorial(1); }

    // Returns how many images and animations its picture has.
    size_t Open(int levelID) {
        // Filled up at each opening, so that props used in one level are not short in the next.
        PropsHelper::SetProp(PropID::Glass, 9);
        PropsHelper::SetProp(PropID::Scanner, 9);
        const std::string& asset = ConfigurationManager::I().GetWebAssetConfig_FindObj(levelID)->assetName;
        UICenterMasterManager::I().HideAllShownWindow(true);
        UICenterMasterManager::I().ShowWindow(
            WindowID_SixthMode, LevelContextData{.levelID = levelID, .assetName = asset, .restart = true});
        FindTargets(*this, 0);
        return WaitFor("clips").GetAll<Component>().size();
    }

    // Opens each shipped level once to count its components, then the winner again, since the last
    // one tried need not be the busiest. Pairs compare by count first and by id second: of {40, 3}
    // and {40, 7} the latter wins.
    void OpenBusiest() {
        std::pair<size_t, int> busiest;
        for (const int level : ShippedLevels())
            busiest = std::max(busiest, {Open(level), level});
        Open(busiest.second);
    }

    Watcher& watcher = Scene::Root().AddChild("Watcher").Add<Watcher>();
};

void LevelFrame(benchmark::State& state) {
    Player player;
    player.OpenBusiest();
    for (auto _ : state)
        player.Frame();
}

// The window is a template argument, so that each mode gives a plain function that a Comparison
// can take.
template <WindowID window> void FirstLevelFrame(benchmark::State& state) {
    Player player;
    SystemDefine::WriteTutorial(3);
    UICenterMasterManager::I().HideAllShownWindow(true);
    OpenSampleWindow(window);
    FindTargets(player, 3);
    for (auto _ : state)
        player.Frame();
}

void LongestFrameOfALongChapter(benchmark::State& state) {
    Player player;
    // A reference into the configuration itself, so that the chapter window, opened afterwards,
    // shows the lengthened list.
    std::vector<NormalLevelConfig>& levels = ConfigurationManager::I().findHideConfig.at(2).levels;
    const std::vector<NormalLevelConfig> shipped = std::exchange(levels, {});
    // Repeats the shipped levels, of which there must be at least one, until there are 60, and
    // renumbers them. With 5 shipped, id 1 copies shipped[1], id 5 copies shipped[0] and id 6
    // copies shipped[1] again.
    for (int id = 1; id <= 60; ++id)
        levels.emplace_back(shipped[id % shipped.size()]).levelID = id;
    UICenterMasterManager::I().HideAllShownWindow(true);
    OpenSampleWindow(WindowID_Chapter);
    player.Wait(1);
    // Leaves out the frames in which the window opened, so that only the scrolling counts.
    player.watcher.Reset();
    // Flings until the last level turns up; the limit of 40 ends the loop even if it never does.
    for (int flings = 0; flings < 40 && !player.Find("Level_60"); ++flings)
        player.Drag(player.WaitFor("UIChapterWindow/Viewport"), {0, 800}, true);
    ReportSeconds(state, player.watcher.longestSeconds);
}

void MenuFrame(benchmark::State& state) {
    Player player;
    for (auto _ : state)
        player.Frame();
}

// The slowest of the first openings. Without a screen the loading screen's wait passes in no time.
void OpenALevel(benchmark::State& state) {
    Player player;
    double longestSeconds = 0;
    // The maximum, not the mean: openings of 0.1 and 0.2 seconds report 0.2, so that a slow level
    // cannot hide behind quick ones. The player is made outside the measured part.
    for (const int level : ShippedLevels())
        longestSeconds = std::max(longestSeconds, SecondsOf([&] { player.Open(level); }));
    ReportSeconds(state, longestSeconds);
}

// By the wall clock, with every save written as in a window, so that any waiting for the disk counts.
void LongestFrameOfAPlay(benchmark::State& state) {
    Player player;
    player.OpenBusiest();
    player.watcher.Reset();
    player.Tap("scanBtn");
    AskForHint(player);
    FindTargets(player, 3);
    player.Wait(2);
    player.Pinch(player.WaitFor("mainImageView"), 2);
    player.Drag(player.WaitFor("mainImageView"), {200, 200}, true);
    FindAllTargets(player);
    player.WaitFor("UIGameSuccessBWindow");
    // Two more frames, so that the first ones with the success window count too.
    player.Frames(2);
    ReportSeconds(state, player.watcher.longestSeconds);
}

const Comparison frame({.name = "A level's frame", .run = LevelFrame, .baseline = MenuFrame, .maxMillis = 4});
const Comparison opening({.name = "A level's opening",
                          .run = OpenALevel,
                          .baseline = MenuFrame,
                          .maxMillis = 250,
                          .timesItself = true,
                          .repetitions = 3});
const Comparison hidden({.name = "A frame of find hidden",
                         .run = FirstLevelFrame<WindowID_FourthMode>,
                         .baseline = MenuFrame,
                         .maxMillis = 4});
const Comparison differences({.name = "A frame of differences",
                              .run = FirstLevelFrame<WindowID_EighthMode>,
                              .baseline = MenuFrame,
                              .maxMillis = 4});
const Comparison chapter({.name = "Longest frame of a long chapter",
                          .run = LongestFrameOfALongChapter,
                          .baseline = MenuFrame,
                          .maxMillis = 16,
                          .timesItself = true});
const Comparison longest({.name = "Longest frame of a play",
                          .run = LongestFrameOfAPlay,
                          .baseline = LevelFrame,
                          .maxMillis = 16,
                          .timesItself = true});

} // namespace
} // namespace vistrel
