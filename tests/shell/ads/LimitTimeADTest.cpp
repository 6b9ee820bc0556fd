#include "shell/ads/LimitTimeAD.h"
#include "core/config/ConfigurationManager.h"
#include "engine/data/Settings.h"
#include "engine/script/Pilot.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/BlockAdManager.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/PropsHelper.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

// What a level window does with its offer.
struct Level : Component {
    void Wake() override {
        offer = Field<LimitTimeAD>("limitTimeAD");
        offer->Init(LimitTimeAD::Scanners, this, [this] { ++stops; });
    }

    // Once Tick has returned false, the short circuit keeps it from being called again. Level only
    // hands over the timer and never advances it itself.
    void Update() override { offering = offering && offer->Tick(timer, "f-1", {.stage = 1}); }

    LimitTimeAD* offer = nullptr;
    bool offering = true;
    float timer = 0;
    int stops = 0;
};

class LimitTimeADTest : public GameTest {
public:
    // The level member is built before this body runs, so the table is filled in after the level
    // exists but before a test lets time pass.
    LimitTimeADTest() {
        ConfigurationManager::I().ReadConfig();
        AdManager::I().Initialize();
        OfferTables::I().scannerInfo = ParseOfferTable(R"([
            {"time": 1, "itemNum": 3, "purchaseCount": 0, "ADCount": 0},
            {"time": -1, "itemNum": 99},
            {"time": 2, "itemNum": 2, "purchaseCount": 0, "ADCount": 1}])");
    }

    // An absent badge reads as an empty text, so tests can compare both cases in one way.
    static std::string Badge() {
        const Node* badge = Pilot::Find("LimitTimeAD/badge");
        return badge ? Pilot::TextOf(*badge) : "";
    }

    Level& level = Make(R"({"Canvas": {}, "children": [{"use": "Parts/LimitTimeAD"}]})").Add<Level>();
};

// The looks fall at 0.9, 8.4, 9.6 and 10.6 seconds. The row with time 2 is not up at 9.6, so it
// waits for the first offer to pass instead of coming at second 2. The row with time -1 is never
// offered, which leaves two messages 3004.
TEST_F(LimitTimeADTest, EachRowIsOfferedOnceForAWhile) {
    Wait(0.9);
    EXPECT_EQ(Badge(), "");
    Wait(7.5);
    EXPECT_EQ(Badge(), "+3");
    Wait(1.2);
    EXPECT_EQ(Badge(), "");
    Wait(1);
    EXPECT_EQ(Badge(), "+2");

    EXPECT_TRUE(RunUntil([&] { return !level.offering; }, 45));
    EXPECT_EQ(host.Count(3004), 2);
}

TEST_F(LimitTimeADTest, TheBoostersComeEvenWhenTheLevelHasBeenLeft) {
    const int scanners = PropsHelper::GetProp_Scanner();
    host.On(1015, R"({"return": true})");
    Pilot().Tap("LimitTimeAD/badge");
    EXPECT_EQ(Badge(), "");
    // This destroys the offer along with the level, so the reward must not depend on either. The
    // host's answer repeats the text of the game's own request and still brings the 3 boosters of
    // the first row.
    level.GetNode().DestroyNow();

    host.Send(1015, 1, host.Received(1015).at(0).text);
    Frames(2);
    EXPECT_EQ(PropsHelper::GetProp_Scanner(), scanners + 3);
}

TEST_F(LimitTimeADTest, ARowIsSkippedForAPlayerWhoHasWatchedMore) {
    // One watched video exceeds the ADCount 0 of the first row but not the 1 of the last, so +2
    // appears after its 2 seconds without an earlier offer.
    PlayerDataHelper::AddVideoCount();
    Wait(1.5);
    EXPECT_EQ(Badge(), "");
    Wait(1);
    EXPECT_EQ(Badge(), "+2");
}

TEST_F(LimitTimeADTest, WithoutAVideoTheOfferingStops) {
    host.On(0x0F000004, R"({"return": false})");
    Wait(3);
    EXPECT_EQ(Badge(), "");
    EXPECT_FALSE(level.offering);
    // The callback given to Init runs once, although updates go on after the stop.
    EXPECT_EQ(level.stops, 1);
}

TEST_F(LimitTimeADTest, TheForcedOfferShowsOnlyInListedChannels) {
    BlockAdManager::I().SetChannel("shop");
    level.offer->ForceShowReward(LimitTimeAD::StoreChannel);
    // The flag is set even though nothing is shown, and it does not hinder the second call below.
    EXPECT_TRUE(level.offer->showedHuawei);
    EXPECT_EQ(Badge(), "");

    Settings::I().Override("ads.forcedOfferChannels", Json::Array{"shop"});
    level.offer->ForceShowReward(LimitTimeAD::StoreChannel);
    EXPECT_EQ(Badge(), "+1");
}

} // namespace
} // namespace vistrel
