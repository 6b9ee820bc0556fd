#include "core/config/ConfigurationManager.h"
#include "core/time/PersistentDate.h"
#include "shell/player/AcquirePicHelper.h"
#include "shell/player/NotifyHelper.h"
#include "shell/player/PlayerTest.h"

namespace vistrel {
namespace {

using Helper = AcquirePicHelper;

class FreePictures : public PlayerTest {
public:
    FreePictures() {
        config.ReadConfig();
        config.levelInfos_findHide.infos.clear();
        config.levelInfos_decode.infos.clear();
        const std::vector<NormalLevelConfig> ordinary = {{.assetName = "1_a"}, {.assetName = "2_b"}};
        for (const char* name : {"11_a", "12_b", "13_c", "14_d"})
            pictures.push_back({.assetName = name, .free = true});
        config.findHideConfig = {{.levels = ordinary}, {.free = true, .levels = pictures}};
        config.decodeConfig = {{.levels = ordinary}, {.free = true, .levels = pictures}};
        config.decodeLastNormalLevelName = "2_b";
    }

    // A letter for each picture: . not started, t timing, w waiting, a acquired.
    std::string States(AcquireState (*get)(std::string_view) = Helper::GetFindHideAcquireState) const {
        std::string letters;
        for (const NormalLevelConfig& picture : pictures)
            letters += ".twa"[static_cast<int>(get(picture.assetName))];
        return letters;
    }

    // -1 when it is off.
    static int64_t ReminderSeconds() {
        const LocalNotificationData reminder = NotifyHelper::GetNotifyData()["Notify_3"];
        return reminder.valid ? reminder.endTime - TimeUtility::TickCount() : -1;
    }

    ConfigurationManager& config = ConfigurationManager::I();
    std::vector<NormalLevelConfig> pictures;
};

TEST_F(FreePictures, ComeEveryFiveHoursUntilTwoWait) {
    EXPECT_TRUE(Helper::CalculateFindHideAcquiredPicture());
    EXPECT_EQ(States(), "t...");
    EXPECT_EQ(ReminderSeconds(), 5 * oneHour);

    Pass(16 * oneHour);
    EXPECT_TRUE(Helper::CalculateFindHideAcquiredPicture());
    EXPECT_EQ(States(), "wwt.");
    EXPECT_EQ(Helper::GetRemainTime_FindHide(), 5 * oneHour);

    Pass(6 * oneHour);
    EXPECT_FALSE(Helper::CalculateFindHideAcquiredPicture());
    EXPECT_LT(Helper::GetRemainTime_FindHide(), 0);

    Helper::AcquireFindHideLevel("11_renamed");
    EXPECT_EQ(States(), "awwt");
    EXPECT_EQ(config.props.acquiredFreeLevel, std::vector<std::string>{"11"});
}

TEST_F(FreePictures, TheRestOfAnAbsenceCountsForTheNext) {
    Helper::CalculateFindHideAcquiredPicture();
    Pass(7 * oneHour);
    Helper::CalculateFindHideAcquiredPicture();
    EXPECT_EQ(States(), "wt..");
    EXPECT_EQ(Helper::GetRemainTime_FindHide(), 3 * oneHour);
    EXPECT_EQ(ReminderSeconds(), 3 * oneHour);
}

TEST_F(FreePictures, MayBeHurriedAndTheReminderEndsWithTheLast) {
    Helper::CalculateFindHideAcquiredPicture();
    Pass(oneHour);
    Helper::EarlyAcquireFindHideLevel();
    EXPECT_EQ(States(), "wt..");
    EXPECT_EQ(Helper::GetRemainTime_FindHide(), 5 * oneHour);
    Helper::EarlyAcquireFindHideLevel();
    EXPECT_EQ(States(), "ww..");
    Helper::EarlyAcquireFindHideLevel();
    EXPECT_EQ(States(), "www.") << "what was asked for before the timer ran out is paid, too";

    for (const NormalLevelConfig& picture : pictures) {
        Helper::AcquireFindHideLevel(picture.assetName);
        Helper::EarlyAcquireFindHideLevel();
    }
    EXPECT_EQ(States(), "aaaa");
    EXPECT_EQ(ReminderSeconds(), -1);
}

TEST_F(FreePictures, ATimerFromTheFutureWaitsNoLongerThanAnother) {
    Helper::CalculateFindHideAcquiredPicture();
    PersistentDate::SaveTimestamp("lastAcquireTime", TimeUtility::TickCount() + 100 * oneDay);
    EXPECT_EQ(Helper::GetRemainTime_FindHide(), 5 * oneHour);
}

TEST_F(FreePictures, OfDecodeBeginAtTheLastOrdinaryLevel) {
    const auto addInfo = [&](const char* name) {
        const auto info = config.levelInfos_decode.infos.emplace_back(std::make_shared<DecodeLevelInfo>());
        info->levelName = name;
        return info;
    };
    EXPECT_FALSE(Helper::CalculateDecodeAcquiredPicture());
    addInfo("1_a")->passLevel = true;
    Helper::CalculateDecodeAcquiredPicture();
    EXPECT_EQ(States(Helper::GetDecodeAcquireState), "t...");

    addInfo("11_a")->unlockLevel = true;
    Helper::CalculateDecodeAcquiredPicture();
    EXPECT_EQ(States(Helper::GetDecodeAcquireState), "at..");
    EXPECT_EQ(States(), "....");
    EXPECT_EQ(ReminderSeconds(), -1);
}

} // namespace
} // namespace vistrel
