#include "StartedBench.h"
#include "Watcher.h"

#include "core/base/DateTime.h"
#include "core/base/Search.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/config/PetMoodHelper.h"
#include "modes/museum/MuseumCommands.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "shell/menu/UIMenuWindow.h"

namespace vistrel {
namespace {

// At the menu, with every floor of the museum open and furnished.
class Curator : public StartedBench {
public:
    explicit Curator(std::optional<Vec2> windowSize = {}) : StartedBench(windowSize) {
        for (int lesson = 1; lesson <= museum::MuseumTutorials::FirstHire; ++lesson)
            SystemDefine::WriteMuseumTutorial(lesson);
        museum::FurnishMuseum(Floors());
        // Past the lesson on events, whose overlay would wait for a tap.
        museum::MuseumEventManager::I().SkipTutorial();
    }

    static int Floors() { return static_cast<int>(ConfigurationManager::I().webMuseumConfig.size()); }

    void Enter() {
        UIMenuWindow::Find()->GotoTargetPanel(PanelID::Museum);
        WaitFor("Floor_1");
        Frames();
    }

    // Until every stand has its visitors and its coins.
    void LetItFill() {
        Enter();
        museum::MuseumRect::I()->MoveToTargetSite(Floors() - 1);
        Wait(60);
    }

    Watcher& watcher = Scene::Root().AddChild("Watcher").Add<Watcher>();
};

void MenuFrame(benchmark::State& state) {
    Curator curator;
    for (auto _ : state)
        curator.Frame();
}

void MuseumFrame(benchmark::State& state) {
    Curator curator;
    curator.LetItFill();
    for (auto _ : state)
        curator.Frame();
}

// With a supervisor on every floor, happy pets, the bonus, the balloon and the rich man.
void LivingMuseumFrame(benchmark::State& state) {
    using Events = museum::MuseumEventManager;
    constexpr int richMan = 120001;
    constexpr int happy = 500;
    Curator curator;
    ConfigurationManager& config = ConfigurationManager::I();
    for (const MuseumPetDataConfig& pet : config.MuseumPetDataConfigs)
        config.AcquirePet(pet.id);
    for (const PetItemModel& pet : config.props.petItems)
        KeyValueUtils::SetInt(PetMoodHelper::KeyOf(pet), happy);
    curator.LetItFill();
    for (int floor = 1; floor <= Curator::Floors(); ++floor) {
        const int id = config.museumAvatarConfig.at(floor - 1).ID;
        config.museumAvatarSaveData.avatarPairs[id] = 1;
        museum::MuseumRect::I()->SetMuseumAdmin(floor, id, true);
    }
    // The visit lasts however many frames are measured.
    FindRow(config.museumEventConfig, &MuseumEventConfig::id, richMan)->time = DateTime::secondsPerDay;
    FindRow(config.museumEventConfig, &MuseumEventConfig::id, Events::GiftID)->time = DateTime::secondsPerDay;
    Events::I().PermanentEvent();
    Events::I().StartGift();
    Events::I().StartVisitor(*Events::FindConfig(richMan));
    museum::MuseumRect::I()->MoveToTargetSite(Events::I().curEventFloorID);
    curator.Wait(3);
    for (auto _ : state)
        curator.Frame();
}

// Without a screen the loading window's wait passes in no time.
void Opening(benchmark::State& state) {
    Curator curator;
    ReportSeconds(state, SecondsOf([&] { curator.Enter(); }));
}

// Ten seconds hold ten saves.
void LongestFrame(benchmark::State& state) {
    Curator curator;
    curator.LetItFill();
    curator.watcher.Reset();
    curator.Wait(10);
    ReportSeconds(state, curator.watcher.longestSeconds);
}

// With a window, so that textures count, and after every floor has been looked at.
void Memory(benchmark::State& state, bool inMuseum) {
    Curator curator(Vec2{270, 480});
    if (inMuseum) {
        curator.Enter();
        for (int floor = 1; floor <= Curator::Floors(); ++floor) {
            museum::MuseumRect::I()->MoveToTargetSite(floor);
            curator.Wait(1);
        }
    }
    ReportMemory(state);
}

const Comparison frame({.name = "The full museum's frame", .run = MuseumFrame, .baseline = MenuFrame, .maxMillis = 2});
const Comparison
    living({.name = "The living museum's frame", .run = LivingMuseumFrame, .baseline = MuseumFrame, .maxMillis = 2});
const Comparison opening({.name = "The full museum's opening",
                          .run = Opening,
                          .baseline = MenuFrame,
                          .maxMillis = 300,
                          .timesItself = true});
const Comparison longest({.name = "Longest frame of the museum",
                          .run = LongestFrame,
                          .baseline = MuseumFrame,
                          .maxMillis = 16,
                          .timesItself = true});
const Comparison memory(MemoryPlan(
    "The full museum's memory", [](benchmark::State& state) { Memory(state, true); },
    [](benchmark::State& state) { Memory(state, false); }, 60));

} // namespace
} // namespace vistrel
