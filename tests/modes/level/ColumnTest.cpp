#include "core/base/SystemDefine.h"
#include "engine/draw/Screen.h"
#include "engine/script/ScriptVocabulary.h"
#include "engine/ui/Button.h"
#include "modes/level/BaseGameWindow.h"
#include "shell/hub/GameCenterController.h"
#include "support/StartedGameTest.h"

namespace vistrel {
namespace {

struct Mode {
    const char* name;
    const char* level;
    const char* picture;         // what stands beside the column
    const char* thing = nullptr; // whose bubble is open meanwhile
    const char* pointer = "Pointer";
};

class ColumnTest : public StartedGameTest, public testing::WithParamInterface<Mode> {
protected:
    static constexpr Vec2 wide{1600, 900};
    static constexpr Vec2 upright{540, 960};

    void SetUp() override {
        StartedGameTest::SetUp();
        constexpr int guides = 30;
        for (int guide = 0; guide < guides; ++guide)
            SystemDefine::WriteTutorial(guide);
    }

    static const Node& Window() { return GameCenterController::I().InGameWindow->GetNode(); }

    static bool BarsSlideIn() {
        return GameCenterController::I().InGameWindow && Window().Field("topContainer")->Position() != Vec2{};
    }

    // With another size given, the window has that one until the bars slide in.
    void Open(Vec2 pixelSize, std::optional<Vec2> sizeBefore = {}) {
        Screen::I().pixelSize = sizeBefore.value_or(pixelSize);
        const ScriptVocabulary::Mode& mode = ScriptVocabulary::I().modes.at(GetParam().name);
        mode.open(GetParam().level);
        if (sizeBefore) {
            ASSERT_TRUE(RunUntil(BarsSlideIn, 20));
            Screen::I().pixelSize = pixelSize;
        }
        ASSERT_TRUE(RunUntil(mode.isInPlay, 20));
        Wait(1);
        if (GetParam().thing) {
            Tap(GetParam().thing);
            Wait(1);
        }
    }

    void Resize(Vec2 pixelSize) {
        Screen::I().pixelSize = pixelSize;
        Frames(2);
    }

    // In pixels, by path: the picture, the things to find and all that can be pressed.
    std::map<std::string, Rect> Places() {
        std::map<std::string, Rect> places;
        const auto add = [&](const Node& node) {
            const Rect world = node.WorldBounds();
            places[node.Path()] = {Screen::I().ToPixel(world.min), Screen::I().ToPixel(world.max)};
        };
        add(*Window().FindBelow(GetParam().picture));
        for (const Button* button : Window().GetAll<Button>(false))
            add(button->GetNode());
        return places;
    }

    static void ExpectSame(const std::map<std::string, Rect>& places, const std::map<std::string, Rect>& expected) {
        ASSERT_EQ(places.size(), expected.size());
        for (const auto& [path, place] : places) {
            ASSERT_TRUE(expected.contains(path)) << path;
            const Rect& other = expected.at(path);
            EXPECT_LT((place.min - other.min).Length() + (place.max - other.max).Length(), 2) << path;
        }
    }
};

TEST_P(ColumnTest, AWindowThatIsResizedDuringPlayLooksAsIfItHadBeenOpenedSo) {
    Open(wide);
    const auto openedWide = Places();
    const float column = wide.x - 900 * Screen::I().PixelsPerUnit();
    for (const auto& [path, place] : openedWide)
        if (path.ends_with(GetParam().picture))
            EXPECT_NEAR(place.Center().x, column / 2, 1);
        else if (path.find("/Room/") != path.npos)
            EXPECT_GE(place.min.x, column) << path;
    if (GetParam().thing)
        EXPECT_LT((MiddlePixel(WaitFor(GetParam().pointer)) - MiddlePixel(*Find(GetParam().thing))).Length(), 120);

    Resize(upright);
    const auto resizedUpright = Places();
    Resize(wide);
    ExpectSame(Places(), openedWide);
    Open(upright);
    ExpectSame(resizedUpright, Places());
    Open(upright, wide);
    ExpectSame(resizedUpright, Places());
}

INSTANTIATE_TEST_SUITE_P(, ColumnTest,
                         testing::Values(Mode{"findobj", "04", "layers", "EntryRow/crab"},
                                         Mode{"findhide", "01", "layers", "EntryRow/envelope"},
                                         Mode{"decode", "02", "layers", "EntryRow/hourglass", "Tips/Selected"},
                                         Mode{"fixgame", "04", "layers"}, Mode{"classicpuzzle", "CP07", "Board"},
                                         Mode{"bigmap", "01", "mainImageView"}, Mode{"timed", "01", "mainImage"}),
                         [](const auto& mode) { return std::string(mode.param.name); });

} // namespace
} // namespace vistrel
