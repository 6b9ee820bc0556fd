#include "StoreTest.h"
#include "core/base/KeyValueUtils.h"
#include "core/config/FestivalHelper.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "engine/data/SaveStore.h"

namespace vistrel {
namespace {

constexpr int firstTimedLevel = 4; // of Christmas, six hours after the first visit

enum class Mode { FindObj, Different, BigMap, Decode, FixGame, FindHide, Halloween, Christmas };

struct UnlockCase {
    Mode mode;
    std::string_view rows; // '.' plain, 'a' ad level, 'f' free
    std::string_view before;
    std::string_view after;
    int countChange;
    bool isWritten;
};

class Unlocking : public StoreTest {
public:
    void Try(const UnlockCase& c) {
        std::vector<NormalLevelConfig> rows;
        for (const char kind : c.rows)
            rows.push_back({.levelID = firstTimedLevel + static_cast<int>(rows.size()),
                            .assetName = Concat(rows.size(), "_level"),
                            .adUnlock = kind == 'a',
                            .free = kind == 'f'});
        LevelStore& s = Config();
        s.findObjConfig = s.differentConfig = s.bigMapConfig = s.fixGameConfig = rows;
        s.halloweenLevelConfig = s.christmasLevelConfig = rows;
        s.decodeConfig = {{.levels = {rows.front()}}, {.levels = {rows.begin() + 1, rows.end()}}};
        s.findHideConfig = {{.adUnlock = rows[0].adUnlock, .free = rows[0].free, .levels = rows}};
        switch (c.mode) {
        case Mode::FindObj:
            return Try(c, s.levelInfos_findObj, &LevelStore::CheckUnlockNextLevel_FindObj);
        case Mode::Different:
            return Try(c, s.levelInfos_different, &LevelStore::CheckUnlockNextLevel_Different);
        case Mode::BigMap:
            return Try(c, s.levelInfos_BigMap, &LevelStore::CheckUnlockNextLevel_BigMap);
        case Mode::Decode:
            return Try(c, s.levelInfos_decode, &LevelStore::CheckUnlockNextLevel_Decode);
        case Mode::FixGame:
            return Try(c, s.levelInfos_fixGame, &LevelStore::CheckUnlockNextLevel_FixGame);
        case Mode::FindHide:
            return Try(c, s.levelInfos_findHide, &LevelStore::CheckUnlockNextLevel_FindHide);
        case Mode::Halloween:
            return Try(c, s.festivalInfos, &LevelStore::CheckUnlockNextLevel_Halloween);
        case Mode::Christmas:
            return Try(c, s.festivalInfos, &LevelStore::CheckUnlockNextLevel_Christmas);
        }
    }

private:
    template <class Info> void Try(const UnlockCase& c, Progress<Info>& progress, void (LevelStore::*rule)(bool)) {
        SCOPED_TRACE(Concat("mode ", c.mode, ", rows ", c.rows, ", levels ", c.before));
        progress.infos.clear();
        progress.unlockLevelCount = 0;
        for (const char letter : c.before) {
            Info& entry = *progress.infos.emplace_back(std::make_shared<Info>());
            entry.levelName = Concat(progress.infos.size() - 1, "_level");
            entry.unlockLevel = letter == 'o' || letter == 'P';
            entry.passLevel = letter == 'x' || letter == 'P';
        }
        SaveStore::I().Erase(progress.Path());
        (Config().*rule)(true);
        EXPECT_EQ(Letters(progress), c.after);
        EXPECT_EQ(progress.unlockLevelCount, c.countChange);
        EXPECT_EQ(files::Exists(progress.Path()), c.isWritten);
    }
};

TEST_F(Unlocking, EachModeFollowsItsRule) {
    constexpr UnlockCase cases[] = {
        // In order, each once the one before is passed.
        {Mode::FindObj, "...", "P--", "Po-", 1, true},
        {Mode::FindObj, "...", "Po-", "Po-", 0, false},
        {Mode::FindObj, "...", "Px-", "PP-", 1, true},
        {Mode::FindObj, "...", "PPP", "PPP", 0, true},
        {Mode::FindObj, ".aa.", "P-o-", "P-oo", 1, true},
        {Mode::FindObj, ".f.", "P--", "Po-", 1, true},
        {Mode::Different, ".a.", "P--", "Po-", 1, true},
        {Mode::Different, ".a.", "Po-", "Po-", 0, false},
        {Mode::BigMap, "...", "Po-", "Po-", 0, false},
        {Mode::BigMap, "...", "Px-", "PP-", 1, true},
        {Mode::BigMap, ".a.", "P--", "P-o", 1, true},
        {Mode::Decode, "...", "Po-", "Po-", 0, false},
        {Mode::Decode, "....", "Px--", "PPo-", 2, true},
        {Mode::Decode, ".fa.", "P---", "P--o", 1, true},
        {Mode::Decode, "..fa", "P-oo", "Pooo", 1, true},
        {Mode::FixGame, "...", "Po-", "Po-", 0, false},
        {Mode::FixGame, ".fa.", "Po--", "Po-o", 1, true},
        {Mode::FindHide, "...", "---", "o--", 1, true},
        {Mode::FindHide, "...", "PoP", "PoP", 0, true},
        {Mode::FindHide, "...", "Px-", "PPo", 2, true},
        {Mode::FindHide, "aaa", "-o-", "-o-", 0, true},
        {Mode::FindHide, "fff", "---", "---", 0, true},
        {Mode::Halloween, "fa.", "---", "o--", 1, true},
        {Mode::Halloween, "...", "o--", "o--", 0, false},
        {Mode::Christmas, "f..", "---", "-o-", 1, true},
        {Mode::Christmas, "f..", "o--", "o--", 0, false},
        // A level is open beyond a locked one. These wait until it is passed.
        {Mode::FindObj, "....", "P-o-", "P-o-", 0, false},
        {Mode::FindObj, "....", "P-P-", "PoP-", 1, true},
        {Mode::Different, "....", "P-o-", "P-o-", 0, false},
        // Here it neither closes nor holds up the others.
        {Mode::BigMap, "....", "P-o-", "Poo-", 1, true},
        {Mode::Decode, "....", "P-o-", "Poo-", 1, true},
        {Mode::FixGame, "....", "P-o-", "Poo-", 1, true},
        {Mode::FindHide, "....", "P-o-", "Poo-", 1, true},
        {Mode::Halloween, "....", "x-o-", "Poo-", 2, true},
        {Mode::Christmas, "...f", "P--o", "Po-o", 1, true},
    };
    Boot();
    KeyValueUtils::SetInt("HalloweenAllReadyFreeKey", 1);
    KeyValueUtils::SetInt("ChristmasAlreadyFreeKey", 1);
    Try({Mode::Christmas, "f..", "---", "o--", 1, true});
    PersistentDate::SaveDatetime(FestivalHelper::UpdateTimeKey); // installed after the festival
    for (const UnlockCase& c : cases)
        Try(c);
    clock->Skip(12 * 3600);
    TimeUtility::UpdateTime();
    Try({Mode::Christmas, ".f.", "P--", "P-o", 1, true}); // its hour has come, but its list opens it
}

TEST_F(Unlocking, AFestivalWaitsUntilItIsFree) {
    Boot();
    Try({Mode::Halloween, "..", "--", "--", 0, false});
    Try({Mode::Christmas, "..", "--", "--", 0, false});
}

TEST_F(Unlocking, EveryFindObjectsLevelIsReachedInOrderWithoutAds) {
    Boot();
    const auto count =
        static_cast<int>(std::ranges::count(Config().findObjConfig, false, &NormalLevelConfig::adUnlock));
    EXPECT_LT(count, std::ssize(Config().findObjConfig));
    for (int id = 1; id <= count; ++id) {
        EXPECT_EQ(Config().GetMaxLevel_FindObj(true), id);
        const auto entry = Config().GetWebLevelInfo_FindObjForName(Config().GetWebAssetConfig_FindObj(id)->assetName);
        ASSERT_TRUE(entry->unlockLevel) << id;
        Pass(*entry, 1);
        Config().CheckUnlockNextLevel_FindObj(true);
        Boot();
    }
    EXPECT_EQ(Config().GetMaxLevel_FindObj(false), count);
    EXPECT_EQ(Config().GetMaxLevel_FindObj(true), count + 1) << "a start opens one that else wants a video";
}

TEST_F(Unlocking, AChapterOpensWithTheStarsOfTheOneBefore) {
    Boot();
    const auto earn = [](const char* level, int stars) {
        Pass(*Config().GetWebLevelInfo_FindHideForName(level), stars);
        Config().CheckFindHideChapterUnlock();
        return Saved("ChapterInfo_FindHide").At(3)["unlock"].AsBool();
    };
    EXPECT_FALSE(earn("01", 3));
    EXPECT_FALSE(earn("02", 1));
    EXPECT_TRUE(earn("02", 2));
    earn("03", 3);
    EXPECT_FALSE(Config().PassedAllFindHideLevel(3));
    earn("02", 3);
    EXPECT_TRUE(Config().PassedAllFindHideLevel(3));
    EXPECT_EQ(Config().GetFindHideChapterStar(3), 9);
}

TEST_F(Unlocking, ThePurchaseOpensEveryAdLevel) {
    tables["WebFindObjConfig_Android"] = tables["WebDifferentConfig_Android"] =
        R"([{"assetName": "1_a"}, {"assetName": "2_b"}, {"assetName": "3_c", "adUnlock": true}])";
    Boot();
    Config().UnlockAllADLevelInfo();
    Boot();
    EXPECT_EQ(Letters(Config().levelInfos_findObj), "o-o");
    EXPECT_EQ(Letters(Config().levelInfos_different), "o-o");
    EXPECT_EQ(Letters(Config().levelInfos_findHide), "---ooooooooo--o--o--");
}

TEST_F(Unlocking, LimitedTimeLevelsOpenTogether) {
    Boot();
    Config().UnlockLevel_LimitTime("01");
    Config().AddWebLevelInfo_LimitTimeForName("02");
    Config().AddWebLevelInfo_LimitTimeForName("03");
    EXPECT_EQ(Config().UnlockAllLevel_LimitTime(), 1);
    Boot();
    EXPECT_EQ(Letters(Config().levelInfos_limitTime), "ooo");
    EXPECT_EQ(Config().UnlockAllLevel_LimitTime(), -1);
}

TEST_F(Unlocking, TheRepairClosesGapsBeforeTheFurthestDecodeLevel) {
    Boot();
    Config().UnlockLevel_Decode("04", false);
    Config().CheckDecodeLevelUnlock();
    EXPECT_TRUE(Letters(FromJson<LevelInfos>(Saved("WebLevelInfo_Decode"))).starts_with("oPPo--"));
}

TEST_F(Unlocking, CountersAddUpTheModes) {
    Boot();
    ConfigurationManager& config = Config();
    Pass(*config.levelInfos_findObj.infos[0], 3);
    EXPECT_EQ(config.GetStarCount(), 0);
    for (const auto& entry : std::initializer_list<LevelStore::Entry>{
             config.GetWebLevelInfo_FindHideForName("01"), config.levelInfos_BigMap.infos[0],
             config.levelInfos_limitTime.infos[0], config.levelInfos_different.infos[0],
             config.levelInfos_fixGame.infos[0], config.festivalInfos.infos[0],
             config.GetWebLevelInfo_DecodeByLevelID(1), config.GetWebLevelInfo_DecodeByLevelID(9)})
        Pass(*entry, 2);
    config.AddPVPModeStarCount(100);
    config.UnlockLevel_Decode("60", false);
    EXPECT_EQ(config.GetStarCount(), 116);
    EXPECT_EQ(config.GetPassedLevelCount(), 5);
    EXPECT_EQ(config.GetUnlockedLevelCount(), 8);
    EXPECT_EQ(config.GetDecodeLevelStarQuantity(2), 2);
    EXPECT_EQ(config.GetDecodeUnlockedLevelQuantity(1), 2);
    EXPECT_EQ(config.GetDecodePassedLevelQuantity(0, 2), 2);
    EXPECT_EQ(config.GetDecodePassedLevelQuantity(1, 3), 0);
    EXPECT_TRUE(config.IsPassedDecodeLevel(9) && !config.IsPassedDecodeLevel(2) && !config.IsPassedDecodeLevel(999));
    EXPECT_EQ(config.GetFirstUnPassedDecodeLevelInfo(), config.GetWebLevelInfo_DecodeByLevelID(2));
}

} // namespace
} // namespace vistrel
