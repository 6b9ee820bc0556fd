/*
 * Follows a test letter from the host's answer to the choices the game makes from it. Initialize
 * reads the configured cells and posts their keys to the host; the reply holds at once if it comes
 * in time and otherwise from the next start. Restarting within a test shows what was saved. Other
 * tests skip the host and force letters through the settings, or check the floor tables alone.
 */
#include "core/base/ABTests.h"
#include "core/reports/ABTestManager.h"
#include "engine/data/Settings.h"
#include "engine/io/Resources.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

constexpr int assignmentKey = 1023;

class ABTestTest : public GameTest {
public:
    // The cells and the host's silence must be in place before Initialize, which asks the host
    // straight away. Only the second cell names the confirm step, so the counter tells when that
    // cell was applied.
    void BeginWithCells() {
        Resources::I().Override("Configs/ABTests",
                                R"([{"key": "NewTask1"}, {"key": "VistrelPurchase_20240924", "confirm": ["count"]}])");
        host.Silence(assignmentKey);
        Tests().SetConfirmStep("count", Tests(), [this] { ++confirmations; });
        Tests().Initialize();
    }

    void Assign(std::string_view text) {
        host.Send(assignmentKey, 0, text);
        Frames(2);
    }

    static ABTestManager& Tests() { return ABTestManager::I(); }

    int confirmations = 0;
};

TEST_F(ABTestTest, AsShippedNothingRunsAndNobodyWaits) {
    Tests().Initialize();
    EXPECT_FALSE(Tests().HasTest());
    EXPECT_EQ(Tests().GetCurrentTestOption(), "A");
    EXPECT_EQ(host.Count(assignmentKey), 0);
}

TEST_F(ABTestTest, LettersDecideTheAnswers) {
    Settings::I().Override("modes.openDoors", false); // which gives fragments to every letter
    // An empty letter and "BD" behave like "A": the whole text has to match, so "BD" counts as
    // neither B nor D.
    const struct {
        const char* letter;
        bool pet, avatar, task, newIds;
        int glassFragment;
    } cases[] = {
        {"A", false, false, false, false, 0},    {"B", true, false, false, true, 0},
        {"C", false, true, false, false, 43023}, {"D", true, true, false, false, 43023},
        {"E", true, true, true, false, 0},       {"", false, false, false, false, 0},
        {"BD", false, false, false, false, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.letter);
        // The three keys get the same letter, so one row of the table can cover every answer.
        for (const std::string_view key : {ABTest_022::key, ABTest_028::key, ABTestCell_NewTask1::key})
            Settings::I().Override(Concat("abTests.override.", key), c.letter);
        EXPECT_EQ(ABTest_022::ContainNewPet(), c.pet);
        EXPECT_EQ(ABTest_022::ContainNewAvatar(), c.avatar);
        EXPECT_EQ(ABTest_022::ContainNewMuseumTask(), c.task);
        EXPECT_EQ(ABTest_028::UseNewPuchaseID(), c.newIds);
        EXPECT_EQ(ABTestCell_NewTask1::GetGlassFragmentID(), c.glassFragment);
    }
}

TEST_F(ABTestTest, AnAssignmentInTimeHoldsAtOnceAndIsKept) {
    BeginWithCells();
    EXPECT_EQ(host.Received(assignmentKey).at(0).text, R"(["NewTask1","VistrelPurchase_20240924"])");
    // An unreadable reply must not count as received, or the good one after it would be ignored.
    Assign("[broken");
    EXPECT_FALSE(Tests().received);

    // One bad option doesn't spoil the reply: "../c" falls back to "A" while the "B" beside it is
    // applied and confirmed.
    Assign(R"({"VistrelPurchase_20240924": "B", "NewTask1": "../c"})");
    EXPECT_TRUE(Tests().received);
    EXPECT_EQ(confirmations, 1);
    EXPECT_EQ(Tests().GetCurrentTestOption(), "B");
    EXPECT_EQ(Tests().GetOption("NewTask1"), "A");

    Restart();
    EXPECT_TRUE(ABTest_028::UseNewPuchaseID());
}

TEST_F(ABTestTest, ALateAssignmentHoldsFromTheNextStart) {
    BeginWithCells();
    // Long enough for the manager to stop waiting, so both replies below are late.
    Wait(3.2);
    Assign(R"({"VistrelPurchase_20240924": "C"})");
    // The later of two late replies wins: "C" would leave the new purchase IDs off after the
    // restart, "B" turns them on.
    Assign(R"({"VistrelPurchase_20240924": "B"})");
    EXPECT_EQ(Tests().GetCurrentTestOption(), "A");
    EXPECT_EQ(confirmations, 0);

    Restart();
    EXPECT_TRUE(ABTest_028::UseNewPuchaseID());
}

TEST_F(ABTestTest, FloorsAndTheirLevelsAgree) {
    int levels = 0;
    // Looks each listed level up in reverse. The total of 64 keeps the test from passing on empty
    // lists; levels 15 and 80 belong to no floor and give -1.
    for (int floor = 0; floor <= 12; ++floor)
        for (const int level : ABTest_019::GetUnlockDecodeLevelList(floor)) {
            EXPECT_EQ(ABTest_019::GetUnlockFloorID(level), floor);
            ++levels;
        }
    EXPECT_EQ(levels, 64);
    EXPECT_EQ(ABTest_019::GetUnlockFloorID(15), -1);
    EXPECT_EQ(ABTest_019::GetUnlockFloorID(80), -1);
    EXPECT_EQ(ABTest_019::GetMissionIndexByLevelID(40), 85);
    EXPECT_EQ(ABTest_019::GetMissionIndexByLevelID(41), -1);
}

} // namespace
} // namespace vistrel
