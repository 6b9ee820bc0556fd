// A player without patience or plan. Whatever they do, nothing may fail, no star may be lost, and there is a way home.
// `VISTREL_MONKEYS=500 build/check/vistrel-tests --gtest_filter='Monkey*'` lets more of them play.

#include "core/config/ConfigurationManager.h"
#include "engine/data/Files.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "modes/level/views/SpriteClip.h"
#include "modes/maps/shell/GuideManager.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/UICenterMasterManager.h"
#include "support/StartedGameTest.h"

#include <random>

namespace vistrel {
namespace {

class MonkeyTest : public StartedGameTest, public testing::WithParamInterface<int> {
protected:
    void SetUp() override {
        StartedGameTest::SetUp();
        ShowNotices();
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
        }
    }

    int Roll(size_t sides) { return static_cast<int>(dice() % sides); }
    Vec2 AnyPixel() { return Vec2{Roll(1000) / 1000.f, Roll(1000) / 1000.f} * Screen::I().pixelSize; }

    static bool IsInReach(const Node& node) {
        const std::vector<Node*> hits = Input::I().RayCast(MiddlePixel(node));
        return !hits.empty() && hits.front()->IsWithin(node);
    }

    template <class T> std::optional<Vec2> PixelOfAny() {
        std::vector<T*> all = Scene::Root().GetAll<T>(false);
        std::erase_if(all, [](const T* one) { return !IsInReach(one->GetNode()); });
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
            Screen::I().pixelSize = {600.f + Roll(1400), 900.f + Roll(1400)};
        }
        Frames(Roll(3) == 0 ? Roll(70) : Roll(5));
    }

    static int Stars() {
        int stars = 0;
        for (const NormalLevelConfig& level : ConfigurationManager::I().findObjConfig)
            stars += ConfigurationManager::I().GetWebLevelInfo_FindObjForName(level.assetName)->starCount;
        return stars;
    }

    static std::string Shown() {
        std::string names;
        for (const Ref<UIWindowBase>& window : UICenterMasterManager::I().ShownWindows())
            names += window->GetNode().name + " ";
        return names;
    }

    // By the buttons that a player would choose, else by the back key.
    bool FindsTheWayHome() {
        for (int tries = 0; tries < 20; ++tries) {
            Wait(1.5);
            if (const Node* tab = Find("BottomContainer/findmode"); tab && IsInReach(*tab))
                return true;
            // The maps' lessons lock their buttons.
            for (const maps::GuideConfig& lesson : maps::GuideManager::I().List_Guides)
                lesson.FinishGuide();
            const char* exits[] = {"UIPauseWindow/Back",
                                   "UIGameSuccessBWindow/Menu",
                                   "Cancel",
                                   "Close",
                                   "Collect",
                                   "pauseButton",
                                   "touchzone",
                                   "btn_ads",
                                   "btn_claim",
                                   "btn_nextClose",
                                   "btn_replay",
                                   "btn_ok",
                                   "btn_miniClose",
                                   "btn_home"};
            const auto exit =
                std::ranges::find_if(exits, [](const char* path) { return Find(path) && IsInReach(*Find(path)); });
            if (exit != std::end(exits))
                TapAt(MiddlePixel(*Find(*exit)));
            else if (UITutorialWindow* guide = GameCenterController::I().TutorialWindow())
                guide->DestoryWindow(); // a monkey cannot follow a lesson
            else if (museum::MuseumTutorials& lessons = museum::MuseumTutorials::I(); lessons.IsRunning())
                lessons.Abort(lessons.Current());
            else if (const std::optional<Vec2> target = PixelOfAny<SpriteClip>())
                TapAt(*target);
            else
                Back();
        }
        return false;
    }

    std::mt19937 dice{static_cast<unsigned>(GetParam())};
};

TEST_P(MonkeyTest, BreaksNothing) {
    int stars = 0;
    for (int round = 0; round < 4 && !HasFailure(); ++round) {
        for (int step = 0; step < 150; ++step) {
            ComingBack([this] { Act(); });
            ASSERT_GE(Stars(), stars);
            stars = Stars();
        }
        ComingBack([this] { Wait(2); });
        if (!FindsTheWayHome()) {
            Shot(Concat(Folders::I().program, "/monkey_", GetParam(), ".png"));
            FAIL() << "stuck with " << Shown();
        }
    }
    StartAgain();
    EXPECT_GE(Stars(), stars);
}

int MonkeyCount() {
    const char* count = std::getenv("VISTREL_MONKEYS");
    return ParseInt(count ? count : "").value_or(4);
}

INSTANTIATE_TEST_SUITE_P(, MonkeyTest, testing::Range(0, MonkeyCount()));

} // namespace
} // namespace vistrel
