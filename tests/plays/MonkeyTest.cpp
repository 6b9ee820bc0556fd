// A player without patience or plan. Whatever they do, nothing may fail, no progress may be lost, and there is a way
// home. `VISTREL_MONKEYS=20 build/check/vistrel-tests --gtest_filter='Monkey*'` lets twenty times as many play.

#include "app/devtools/GameScript.h"
#include "app/devtools/WayHome.h"
#include "core/config/ConfigurationManager.h"
#include "engine/data/Files.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/input/Reach.h"
#include "engine/script/ScriptVocabulary.h"
#include "engine/ui/Button.h"
#include "modes/level/views/SpriteClip.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "support/ProgramTest.h"
#include "support/StartedGameTest.h"

#include <random>

namespace vistrel {
namespace {

struct Monkey {
    std::string name;
    bool isInLateGame = false;
    std::string level; // the line of a script that opens it
    int seed = 0;
    int rounds = 0;
};

class MonkeyTest : public StartedGameTest, public testing::WithParamInterface<Monkey> {
protected:
    void SetUp() override {
        StartedGameTest::SetUp();
        if (GetParam().isInLateGame) {
            GameScript script(dataFolder, [this](const std::string&) { StartAgain(); });
            unaskedPopups = true;
            script.PlayFile(ProgramTest::Shipped("states/late_game"));
            ASSERT_TRUE(FindWayHome(*this));
            script.Play(GetParam().level, "the monkey's level");
        }
        ShowNotices();
        progress = Progress();
        if (GetParam().seed % 2) // half of them sit before a desktop
            Screen::I().pixelSize = {1600, 900};
    }

    void ShowNotices() { host.Script(R"({"notices": "show", "videoSeconds": 1})"); }

    // One who happens to leave the game comes back.
    void ComingBack(const Action& step) {
        try {
            step();
        } catch (const std::runtime_error&) {
            if (!app->engine.IsQuitting())
                throw;
            StartAgain();
            ShowNotices();
            if (ConfigurationManager::I().GetStarCount() == 0)
                progress = Progress(); // it may have asked for everything to be erased
        }
    }

    int Roll(size_t sides) { return static_cast<int>(dice() % sides); }
    Vec2 AnyPixel() { return Vec2{Roll(1000) / 1000.f, Roll(1000) / 1000.f} * Screen::I().pixelSize; }

    template <class T> std::optional<Vec2> PixelOfAny() {
        std::vector<T*> all = Scene::Root().GetAll<T>(false);
        std::erase_if(all, [](const T* one) { return !TapReaches(MiddlePixel(one->GetNode()), one->GetNode()); });
        return all.empty() ? std::nullopt : std::optional(MiddlePixel(all[Roll(all.size())]->GetNode()));
    }

    // Two fingers that land and lift together, so that two buttons can be pressed in one frame.
    void TwoFingers(Vec2 first, Vec2 second, bool move) {
        Input& input = Input::I();
        input.FeedPress(0, first);
        input.FeedPress(1, second);
        Frames(2);
        if (move) {
            input.FeedMove(0, first = AnyPixel());
            input.FeedMove(1, second = AnyPixel());
            Frames(2);
        }
        input.FeedRelease(0, first);
        input.FeedRelease(1, second);
    }

    void Act() {
        const int roll = Roll(100);
        if (roll < 45) {
            TapAt(PixelOfAny<SpriteClip>().value_or(PixelOfAny<Button>().value_or(AnyPixel())));
        } else if (roll < 75) {
            const Vec2 button = PixelOfAny<Button>().value_or(AnyPixel());
            for (int taps = Roll(4) == 0 ? 2 : 1; taps > 0; --taps)
                TapAt(button);
        } else if (roll < 80) {
            TapAt(AnyPixel());
        } else if (roll < 85) {
            TwoFingers(PixelOfAny<Button>().value_or(AnyPixel()), PixelOfAny<Button>().value_or(AnyPixel()), false);
        } else if (roll < 89) {
            TwoFingers(AnyPixel(), AnyPixel(), true);
        } else if (roll < 92) {
            Input::I().FeedWheel(AnyPixel(), Roll(9) - 4.f);
        } else if (roll < 97) {
            Back();
        } else if (roll < 99) {
            Screen::I().onFocus.Emit(false);
            Frames(Roll(3));
            Screen::I().onFocus.Emit(true);
        } else {
            Screen::I().pixelSize = {600.f + Roll(1400), 600.f + Roll(1400)};
        }
        Frames(Roll(3) == 0 ? Roll(70) : Roll(5));
    }

    // Counts that may only grow.
    static std::map<std::string, int> Progress() {
        ConfigurationManager& config = ConfigurationManager::I();
        // The stars of a repair follow its current run, also downward after a restart.
        std::map<std::string, int> counts{{"stars", config.GetStarCount() - config.GetFixgameStarCount()}};
        const auto addLevels = [&](const char* mode, const auto& save) {
            for (const auto& level : save.infos)
                counts[Concat(mode, " ", level->levelName)] = level->starCount;
        };
        addLevels("decode", config.levelInfos_decode);
        addLevels("findobj", config.levelInfos_findObj);
        addLevels("findhide", config.levelInfos_findHide);
        addLevels("different", config.levelInfos_different);
        for (const auto& [name, value] : ScriptVocabulary::I().values)
            if (name.ends_with(".passed") || name == "museum.floors")
                counts[name] = Script::Integer(value.get({}));
        return counts;
    }

    void ExpectNothingLost() {
        for (const auto& [name, count] : Progress())
            EXPECT_GE(count, std::exchange(progress[name], count)) << name;
    }

    static std::string Shown() {
        std::string names;
        for (const Ref<UIWindowBase>& window : UICenterMasterManager::I().ShownWindows())
            names += window->GetNode().name + " ";
        return names;
    }

    std::mt19937 dice{static_cast<unsigned>(GetParam().seed)};
    std::map<std::string, int> progress;
};

TEST_P(MonkeyTest, BreaksNothing) {
    for (int round = 0; round < GetParam().rounds && !HasFailure(); ++round) {
        for (int step = 1; step <= 150; ++step) {
            ComingBack([this] { Act(); });
            if (step % 10 == 0)
                ExpectNothingLost();
        }
        bool isHome = true;
        ComingBack([&] { isHome = FindWayHome(*this); });
        if (!isHome) {
            Shot(Concat(Folders::I().program, "/monkey_", GetParam().name, ".png"));
            FAIL() << "stuck with " << Shown();
        }
    }
    StartAgain();
    ExpectNothingLost();
}

std::vector<Monkey> Monkeys() {
    const char* wanted = std::getenv("VISTREL_MONKEYS");
    const int troops = ParseInt(wanted ? wanted : "").value_or(1);
    std::vector<Monkey> monkeys;
    const auto add = [&](std::string_view place, bool isInLateGame, std::string level, int rounds) {
        const int seed = static_cast<int>(monkeys.size());
        monkeys.push_back({Concat(place, "_", seed), isInLateGame, std::move(level), seed, rounds});
    };
    for (int troop = 0; troop < troops; ++troop) {
        for (int count = 0; count < 4; ++count)
            add("new", false, "", 4);
        add("late", true, "", 4);
        add("museum", true, "tap BottomContainer/museum", 1);
        for (const std::string& line : Split(files::Read(ProgramTest::Shipped("round")).value(), '\n'))
            if (line.starts_with("level "))
                add(Split(line, ' ')[1], true, line + "\nwait 4", 1);
    }
    return monkeys;
}

INSTANTIATE_TEST_SUITE_P(, MonkeyTest, testing::ValuesIn(Monkeys()), [](const auto& info) { return info.param.name; });

} // namespace
} // namespace vistrel
