#include "shell/windows/GameUtility.h"

#include "core/base/SystemDefine.h"
#include "host/text/I18n.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

using GameUtilityTest = GameTest;

TEST_F(GameUtilityTest, AMissingTextIsLoggedAndEmpty) {
    ExpectError("NoSuchKey");
    EXPECT_EQ(GameUtility::GetText("NoSuchKey"), "");
    EXPECT_EQ(GameUtility::GetFormattedText("NoSuchKey", 1), "");
}

TEST_F(GameUtilityTest, AnArabicTextRunsFromTheRightWhateverItBeginsWith) {
    const std::string mixed = "VIP مجاني";
    EXPECT_EQ(GameUtility::GetArabicText(mixed), mixed);
    I18n::I().SetCurrentLanguageExtend(SystemLanguageExtend::Arabic);
    const std::string marked = GameUtility::GetArabicText(mixed);
    EXPECT_EQ(marked, "\xE2\x80\x8F" + mixed);
    for (const std::string& unchanged : {marked, std::string("3 / 12"), std::string()})
        EXPECT_EQ(GameUtility::GetArabicText(unchanged), unchanged);
}

TEST_F(GameUtilityTest, DrawsFollowTheirWeights) {
    const std::vector<int> weights{0, 1, 0, 3};
    const std::vector<float> factors{5, 3, 5, 1};
    int plain[4] = {};
    int scaled[4] = {};
    for (int i = 0; i < 4000; ++i) {
        ++plain[GameUtility::GetIndexByWeight(weights)];
        ++scaled[GameUtility::GetIndexByWeight(weights, factors)];
    }
    EXPECT_EQ(plain[0] + plain[2] + scaled[0] + scaled[2], 0);
    EXPECT_NEAR(plain[1], 1000, 100);
    EXPECT_NEAR(scaled[1], 2000, 100);
}

TEST_F(GameUtilityTest, DrawsSurviveNonsense) {
    const std::vector<int> two{1, 1};
    EXPECT_EQ(GameUtility::GetIndexByWeight({}), -1);
    EXPECT_EQ(GameUtility::GetIndexByWeight(std::vector{0, -4}), 0);
    EXPECT_EQ(GameUtility::GetIndexByWeight(std::vector{INT_MAX, INT_MAX, 5}), 0);
    EXPECT_EQ(GameUtility::GetIndexByWeight(two, std::vector{NAN, 1.f}), 0);
    ExpectError("参数错误！");
    EXPECT_EQ(GameUtility::GetIndexByWeight(two, {}), -1);
    ExpectError("参数数量不对！");
    EXPECT_EQ(GameUtility::GetIndexByWeight(two, std::vector{1.f}), -1);
    ExpectError("随机数量不足");
    EXPECT_TRUE(GameUtility::GetRandomRangeIndex(3, 5, 3).empty());
}

TEST_F(GameUtilityTest, ARangeIsDrawnWithoutRepeats) {
    std::vector<int> drawn = GameUtility::GetRandomRangeIndex(3, 9, 6);
    EXPECT_FALSE(std::ranges::is_sorted(drawn));
    std::ranges::sort(drawn);
    EXPECT_EQ(drawn, (std::vector{3, 4, 5, 6, 7, 8}));
}

TEST_F(GameUtilityTest, AnAnalyticsValueReachesTheHost) {
    GameUtility::UmengAdjust("shop", "item", "a\"b");
    Frames();
    EXPECT_EQ(host.Received(SystemDefine::UMeng_Adjsut).at(0).text, R"({"event":"shop","data":{"item":"a\"b"}})");
}

} // namespace
} // namespace vistrel
