#include "StartedBench.h"

#include "engine/data/Files.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Templates.h"
#include "engine/ui/ScrollView.h"
#include "modes/maps/findlarge/FindLargeCommands.h"
#include "modes/maps/findlarge/MapManager.h"
#include "modes/maps/shell/LoopScroll.h"
#include "modes/maps/shell/MapRects.h"

#include <filesystem>

namespace vistrel::maps {
namespace {

// At the list of the find-large maps, past all lessons.
class Explorer : public StartedBench {
public:
    explicit Explorer(std::optional<Vec2> windowSize = {}, bool staysAtMenu = false) : StartedBench(windowSize) {
        for (const GuideConfig& step : GuideManager::FindLargeSteps())
            step.FinishGuide();
        if (!staysAtMenu)
            OpenMapList(SubGameType::FindLarge);
        Wait(1);
    }

    // The last level of the shipped map with the largest bundle, where all of its characters are about.
    void EnterFullest() {
        const auto bytes = [](const MapData& map) {
            std::error_code missing;
            const auto size = std::filesystem::file_size(
                Concat(Folders::I().content, "/DefaultRes/AssetBundles/Maps/map_", map.Data.ID, ".vexel3d"), missing);
            return missing ? 0 : size;
        };
        const MapData& map = *std::ranges::max_element(MapManager::I().Dic_AllMapConfig, {}, bytes);
        MapManager::I().LoadMap(map.Data.ID, map.LevelCount());
    }
};

// The frame and its draw list: all but the rasteriser.
void FrameAndList(Explorer& explorer, DrawList& list) {
    explorer.Frame();
    FillDrawList(list);
}

void ListFrame(benchmark::State& state) {
    Explorer explorer;
    DrawList list;
    for (auto _ : state)
        FrameAndList(explorer, list);
}

// Zoomed out, with a finger that circles.
void Panning(benchmark::State& state) {
    Explorer explorer;
    explorer.EnterFullest();
    WaitForMap(explorer);
    MapManager::I().SetCameraSize(MapManager::I().ZoomMax());
    MapManager::I().CameraPosLimit({0, MapLevelData::mapSize.y / 2}, false);
    const Vec2 middle = Screen::I().pixelSize / 2;
    Input::I().FeedPress(0, middle);
    DrawList list;
    for (float angle = 0; [[maybe_unused]] auto _ : state) {
        angle += 0.05f;
        Input::I().FeedMove(0, middle + Vec2{std::cos(angle), std::sin(angle)} * (middle.x / 2));
        FrameAndList(explorer, list);
    }
}

// Without a screen the clouds close in no time.
void Opening(benchmark::State& state) {
    Explorer explorer;
    ReportSeconds(state, SecondsOf([&] {
                      explorer.EnterFullest();
                      WaitForMap(explorer);
                  }));
}

enum class Visit { None, Stay, Leave };

// With a window, so that textures count, and after all of the map has been seen.
template <Visit visit> void Memory(benchmark::State& state) {
    Explorer explorer(Vec2{270, 480});
    if (visit != Visit::None) {
        explorer.EnterFullest();
        WaitForMap(explorer);
        // Then as far out as a player gets, since the rasteriser's own memory grows with what is on the screen.
        for (const float halfHeight : {MapLevelData::mapSize.y, 19.f}) {
            MapManager::I().SetCameraSize(halfHeight);
            MapManager::I().CameraPosLimit({}, false);
            explorer.Wait(0.25);
        }
    }
    if (visit == Visit::Leave) {
        MapManager::I().ShowMapListLayer();
        explorer.Wait(1);
    }
    ReportMemory(state);
}

// A list that kept more than the cells in view would grow slower with its length.
template <int cells> void Scrolling(benchmark::State& state) {
    Explorer explorer;
    Node& node =
        Templates::I()
            .Parse(R"({"size": [1000, 1500], "RectClip": {}, "ScrollView": {}, "Maps.LoopScroll": {}, "children": [
                                 {"anchor": "top-stretch", "children": [{"size": [1000, 200], "Image": {}}]}]})",
                   "list")
            ->Clone(*AppStart::I().RealUIRoot);
    node.Get<LoopScroll>()->Init([](Node&, int) {});
    node.Get<LoopScroll>()->ShowList(cells);
    Node& content = node.Get<ScrollView>()->Content();
    DrawList list;
    for (auto _ : state) {
        content.SetY(std::fmod(content.Position().y + 40, content.Size().y - node.Size().y));
        FrameAndList(explorer, list);
    }
    if (content.ChildCount() > 12)
        state.SkipWithError("the list keeps cells that are out of view");
}

void MenuMemory(benchmark::State& state) {
    const Explorer explorer(Vec2{270, 480}, true);
    ReportMemory(state);
}

const Comparison panning({.name = "MapPanning", .run = Panning, .baseline = ListFrame, .maxMillis = 4});
const Comparison
    opening({.name = "MapOpen", .run = Opening, .baseline = ListFrame, .maxMillis = 500, .timesItself = true});
const Comparison memory(MemoryPlan("MapMemory", Memory<Visit::Stay>, MenuMemory, 150));
const Comparison memoryAfter(MemoryPlan("MapMemoryAfterLeaving", Memory<Visit::Leave>, Memory<Visit::None>, 20));
const Comparison
    scrolling({.name = "MapListOf1000", .run = Scrolling<1000>, .baseline = Scrolling<20>, .maxRatio = 1.5});

} // namespace
} // namespace vistrel::maps
