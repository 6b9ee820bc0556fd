// After a restart of the device its date is believed until the network answers. What was saved meanwhile must not lock
// anything once the time has been corrected.

#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "core/time/TrustedClock.h"
#include "modes/challenge/race/PVPFailHelper.h"
#include "modes/challenge/ranking/RankHelper.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/staff/Recruitment.h"
#include "shell/account/AccountManager.h"
#include "shell/player/AcquirePicHelper.h"
#include "shell/player/Avatar2Helper.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/WeekCard.h"
#include "shell/shop/SalePackageHelper.h"
#include "support/StartedGameTest.h"

namespace vistrel {
namespace {

using challenge::PVPFailHelper;
using challenge::RankHelper;
using museum::MuseumCommon;
using museum::Recruitment;

constexpr int minute = 60;
constexpr int day = DateTime::secondsPerDay;

struct Feature {
    const char* name;
    std::function<void()> use; // under a clock that stands ahead
    int pause;                 // after which it is free again
    std::function<bool()> isFree;
};

void PrintTo(const Feature& feature, std::ostream* out) {
    *out << feature.name;
}

const Avatar2Config& SomeMember() {
    return ConfigurationManager::I().avatar2Configs.front();
}

MuseumEventData visit;

const Feature features[] = {
    {"RankingSeason", RankHelper::SaveNextWednesdayDate, 7 * day, [] { return RankHelper::GetWeekRemainTime() <= 0; }},
    {"RankingRivals",
     [] {
         RankHelper::SetSeasonClearing(false);
         RankHelper::I().SaveRefreshRankingListDate();
     },
     2 * day, [] { return RankHelper::I().NeedRefreshRankingList() > 0; }},
    {"RecruitsByVideo",
     [] {
         ConfigurationManager::I().museumAvatarSaveData.adGetCount = Recruitment::ADGET_LIMIT;
         MuseumCommon::SetAdRefreshDT();
     },
     day,
     [] {
         Recruitment::CheckAllowances();
         return Recruitment::VideosLeft() > 0;
     }},
    {"Race", PVPFailHelper::SaveFailTime, 10 * minute, [] { return PVPFailHelper::GetRemainTime() == 0; }},
    {"FreeRecruit", MuseumCommon::SetFreeDT, day, [] { return Recruitment::SecondsUntilFree() == 0; }},
    {"RestingStaff", [] { Avatar2Helper::SetAvatarState(SomeMember().id, Avatar2Helper::State::Resting); }, 7 * day,
     [] {
         Avatar2Helper::CheckAllAvatarState();
         return Avatar2Helper::GetAvatarState(SomeMember().id) == Avatar2Helper::State::Idle;
     }},
    {"MuseumVisits", [] { MuseumCommon::StampDate(visit.lastDT); }, 10 * minute,
     [] { return museum::MuseumEventManager::SecondsLeft(visit, 5 * minute) < 0; }},
    {"CloudSave", [] { PersistentDate::SaveDatetime(AccountManager::SaveDataUpLoadTime_SaveKey); }, day,
     AccountManager::CheckCanUpLoad},
    {"HiddenPicturesOfANewPlayer",
     [] {
         KeyValueUtils::SetInt(SystemDefine::Player_Type, 1);
         PlayerDataHelper::SetFirstInGameDay();
     },
     2 * day, AcquirePicHelper::AreFindHidePicturesShown},
    {"Sale", [] { SalePackageHelper::OpenSalePackage(); }, 2 * day, SalePackageHelper::OpenSalePackage},
};

class CorrectedClock : public StartedGameTest {
protected:
    void SetUp() override {
        StartedGameTest::SetUp();
        ConfigurationManager::I().avatar2Configs = {{.id = 90001, .workTime = 600, .restTime = 300}};
    }

    static void Pass(int64_t seconds) {
        TrustedClock::I().Skip(seconds * 1000);
        TimeUtility::UpdateTime();
    }
};

class AfterAYearAhead : public CorrectedClock, public testing::WithParamInterface<Feature> {};

TEST_P(AfterAYearAhead, IsFreeAfterItsUsualPause) {
    Pass(365 * day);
    GetParam().use();
    Pass(-365 * day);
    EXPECT_FALSE(GetParam().isFree()) << "a wrong clock gives nothing";
    Pass(GetParam().pause);
    EXPECT_TRUE(GetParam().isFree());
}

INSTANTIATE_TEST_SUITE_P(CorrectedClock, AfterAYearAhead, testing::ValuesIn(features),
                         testing::PrintToStringParamName());

TEST_F(CorrectedClock, APaidWeekCardSurvivesALookAtItUnderAWrongDate) {
    WeekCard::bought.Start();
    Pass(30 * day);
    WeekCard::CheckWeekCardOverDue();
    EXPECT_FALSE(WeekCard::bought.IsValid());
    Pass(-30 * day);
    WeekCard::CheckWeekCardOverDue();
    EXPECT_TRUE(WeekCard::bought.IsClaimDue());
}

} // namespace
} // namespace vistrel
