#include "StoreTest.h"
#include "app/checks/CheckTables.h"
#include "core/base/SystemDefine.h"
#include "host/text/I18n.h"

namespace vistrel {
namespace {

using Tables = StoreTest;

TEST_F(Tables, TheShippedOnesPassTheCheck) {
    EXPECT_EQ(Join(CheckTables(), "\n"), "");
}

TEST_F(Tables, TheCheckRefusesEachKindOfMistake) {
    struct Mistake {
        std::string table, from, to, complaint;
    };
    const Mistake mistakes[] = {
        {"WebFindObjConfig_Android", "\"gameType\"", "\"gameTipe\"", "gameTipe"},
        {"PassLevelConfig", "\"oneValue\": 4", "\"oneValue\": \"4\"", "oneValue"},
        {"DialConfig", "[", "", "Configs/DialConfig: "},
        {"WebFindObjConfig_Android", "02_garden", "1_garden", "head 1 is not unique"},
        {"WebFindHideConfig_Android", "04_oasis", "01_oasis", "head 1 is not unique"},
        {"Festival_ChristmasConfig_Android", "CP11_", "CP1_", "both festivals share a save"},
        {"Festival_HalloweenConfig_Android", "101_manor", "15_manor", "its video would open a level of decode"},
        {"WebDifferentConfig_Android", "01_picnic", "picnic", "not of the form"},
        {"WebDifferentConfig_Android", "\"levelID\": 2", "\"levelID\": 7", "should have the id 2"},
        {"WebDifferentConfig_Android", "\"gameType\": 4", "\"gameType\": 3", "wrong game type"},
        {"WebDecodeConfig_Android", "\"levelID\": 9", "\"levelID\": 8", "level id 8 is not unique"},
        {"WebDecodeConfig_Android", "\"levelID\": 79", "\"levelID\": 80", "no level has the id 79"},
        {"WebFindHideConfig_Android", "\"unlockStar\": 5", "\"unlockStar\": 10", "more stars than there are"},
        {"WebFindObjConfig_Android", "Level_FindObj_study", "Level_Nowhere", "no text \"Level_Nowhere\""},
        {"WebDecodeConfig_Android", "15_moon", "55_moon", "55_moon has no star thresholds"},
        {"WebDecodeConfig_Android", "15_moon", "55_moon", "there is no level 15"},
        {"BigMapPassLevelConfig_A", "\"02\"", "\"03\"", "02_island has no star thresholds"},
        {"PassLevelConfig", "\"twoValue\": 1", "\"twoValue\": 2", "fewer targets than the one before"},
        {"PassLevelConfig", "\"oneValue\": 4", "\"oneValue\": 8", "01_study do not fit its 8 targets"},
        {"WebFindObjConfig_Android", "\"assetName\": \"09_camp", "\"assetName\": \"09_tent",
         "no bundle findobjlevel_09_tent"},
        {"WebFindObjConfig_Android", "ImgName\": \"01_study", "ImgName\": \"01_den",
         "no preview findobjshowing_01_den"},
        {"WebFixGameConfig_Android", "04_cottage", "04_hut", "no bundle fixgame_04_hut"},
        {"Festival_HalloweenConfig_Android", "CP2_witches", "CP2_bats", "no bundle classicpuzzle_2_bats"},
        {"SubLevelSet", "01_skating", "01_skiing", "no bundle pvpdifferentlevel_01_skiing"},
        {"SpriteTagsConfig_infinite", "banana", "plantain", "no picture of plantain"},
        {"PropConfig", "pic_43001", "pic_none", "no picture \"pic_none\""},
        {"TaskDetailDataConfig_1", "5011", "5999", "there is no task 5011"},
        {"SurveyConfig", "Survey_4", "Survey_none", "no text \"Survey_none\""},
        {"Json/MuseumAvatarConfig", "head_90001", "head_none", "AvatarAtlas/head_none"},
        {"Json/Pet2_PetConfig", "pet_12", "pet_none", "no skeleton \"museum/pets/pet_none\""},
        {"RandomLibSet", "[1,", "[99,", "there is no picture 99"},
        {"LevelSet", "[3]", "[4]", "there is no library 4"},
        {"SubLevelSet", "\"TargetNum\": 5", "\"TargetNum\": 6", "do not add up"},
        {"FestivalChapterConfig_021", "\"modeType\": 12", "\"modeType\": 13", "there is no festival 13"},
        {"LevelBonusConfig", "\"maxCount\": 8,", "\"maxCount\": 1,", "the stars must grow"},
        {"SpriteNameConfig", "51,", "52,", "no name for tag 51"},
        {"PVPRewards", "true, \"type\": 1", "true, \"type\": 7", "there is no appearance 7"},
        {"WebDecodeConfig_Android", "\"adUnlock\": true", "\"adUnlock\": false", "16_clockwork, which is no ad level"},
        {"Json/WebMuseumConfig", "\"tableNumber\":3", "\"tableNumber\":4", "there is no stand 1104"},
        {"Json/WebMuseumConfig", "\"cost\":\"20\"", "\"cost\":\"2K\"", "\"2K\" is no amount"},
        {"Json/WebMuseumBasicOutputConfig", "1101,\"stage\":1,\"level\":7,", "1101,\"level\":8,", "1101 lacks level 7"},
        {"Json/WebMuseumThingsConfig", "\"02_painting", "\"55_painting", "no level gives 55_painting"},
        {"Json/WebMuseumThingsGroupConfig", "51001", "51999", "there is no exhibit 51999"},
        {"Json/MuseumTaskDataConfig_02", "\"value\":10", "\"value\":61", "task 1011 cannot be done"},
        {"Json/MuseumEventConfig", "120007", "120009", "needs event 120007"},
        {"Json/MuseumEventPoolConfig", "70, 30", "70", "needs a weight for each event"},
        {"Json/MuseumAvatarPoolLimitDataConfig", "\"ID\": 70003", "\"ID\": 70004", "there is no limit 70003"},
        {"Json/MuseumAvatarSkillDataConfig_2", "81001", "81999", "there is no skill 81001"},
        {"Json/MuseumPetMoodConfig", "[30, 10]", "[30]", "onlineReduce needs two numbers"},
        {"Json/Pet2_GashaponConfig", "44011", "44999", "there is no food 44999"},
    };
    // The first floor's outputs will do, and are read in a fraction of the time.
    const char* outputsPath = MuseumTables::Path_WebMuseumBasicOutputConfig;
    const std::string outputs = Resources::I().Read(outputsPath).value();
    Resources::I().Override(outputsPath, outputs.substr(0, outputs.find(",\n{\"id\":2101")) + "]");
    const std::string withoutMistake = Join(CheckTables(), "\n");
    // The check is slow, so each run gets one mistake in every table that has any left.
    std::vector<std::vector<const Mistake*>> runs;
    std::map<std::string, size_t> nextRun;
    for (const Mistake& mistake : mistakes) {
        EXPECT_EQ(withoutMistake.find(mistake.complaint), withoutMistake.npos) << mistake.complaint;
        const size_t run = nextRun[mistake.table]++;
        runs.resize(std::max(runs.size(), run + 1));
        runs[run].push_back(&mistake);
    }
    for (const auto& run : runs) {
        std::map<std::string, std::string> shipped;
        for (const Mistake* mistake : run) {
            const std::string path = TablePath(mistake->table);
            shipped[path] = Resources::I().Read(path).value();
            Resources::I().Override(path, ReplaceAll(shipped[path], mistake->from, mistake->to));
        }
        const std::string report = Join(CheckTables(), "\n");
        for (const Mistake* mistake : run)
            EXPECT_NE(report.find(mistake->complaint), report.npos) << mistake->complaint << " is not in:\n" << report;
        for (const auto& [path, text] : shipped)
            Resources::I().Override(path, text);
    }
    Resources::I().Override(outputsPath, outputs);
    Resources::I().Override("Configs/LevelSet", std::nullopt);
    EXPECT_EQ(Join(CheckTables(), "\n"), "Configs/LevelSet: is missing");
}

TEST_F(Tables, ALevelWithoutThresholdsGetsTheLastOfItsMode) {
    tables["PassLevelConfig"] = R"({
        "findObj": [{"levels": [{"levelID": "12", "oneValue": 9}]}, {"levels": [{"levelID": "13"}, {"levelID": "14"}]}],
        "decode": [{"levels": [{"levelID": "12"}]}, {}]})";
    Boot();
    EXPECT_TRUE(SameRecord(*Config().GetPasscfgForID(ModeNumber::FindObj, "12_any"), {"12", 9, 3, 0}));
    EXPECT_EQ(Config().GetPasscfgForID(ModeNumber::FindObj, "99_new")->levelID, "14");
    for (const ModeNumber mode : {ModeNumber::Decode, ModeNumber::FindHide, ModeNumber::BigMap})
        EXPECT_EQ(Config().GetPasscfgForID(mode, "99_new"), nullptr);
}

TEST_F(Tables, LevelsAreFoundByIdAndName) {
    Boot();
    ConfigurationManager& config = Config();
    EXPECT_EQ(config.GetWebAssetConfig_FindHide(4, 2)->assetName, "05_library");
    EXPECT_EQ(config.GetWebAssetConfig_Decode(2, 1), nullptr);
    EXPECT_EQ(config.GetWebAssetConfig_Decode("09_renamed"), config.GetWebAssetConfig_Decode(2, 9));
    EXPECT_EQ(config.GetWebAssetConfig_DecodeChapter("16_renamed"), 3);
    EXPECT_EQ(config.GetWebAssetConfig_FindHideChapter("99_none"), 0);
    EXPECT_EQ(config.GetCfgByAssetName(config.findHideConfig, "05_renamed"), nullptr);
    EXPECT_EQ(config.GetFindHidePosition(2, 2), 5);
    EXPECT_EQ(config.decodeLastNormalLevelName, config.decodeConfig[2].levels.back().assetName);
    config.SetAdjustCount_FindObj(20);
    EXPECT_EQ(config.GetAdjustStrByID_FindObj(20), "f-20");
    EXPECT_EQ(config.GetAdjustStrByID_FindObj(23), "v-3");
}

TEST_F(Tables, LinesAndCommasAreReadWithoutFuss) {
    EXPECT_FALSE(EndlessTables::ParseSpawnItemConfigs("SpriteTagsConfig_infinite", true).empty());
    ExpectError("Absent is empty");
    EXPECT_TRUE(EndlessTables::ParseSpawnItemConfigs("Absent", true).empty());
    const auto items = EndlessTables::ParseSpawnItemConfigs("itemname,needrefresh,tag\npear\napple,1,3,,7\r\n");
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[0].tag, std::vector{0});
    EXPECT_TRUE(items[1].itemname == "apple" && items[1].NeedRefresh());
    EXPECT_EQ(items[1].tag, (std::vector{3, 7}));

    tables["Names"] = "Ada\r\n\rBao\n";
    tables["SpriteNameConfig"] = "1,a,b,c,d,e\n2,a,b,c,d\n\n3,简,English,繁,日,한\n";
    Boot();
    EXPECT_EQ(Config().NameLib, (std::vector<std::string>{"Ada", "", "Bao"}));
    EXPECT_EQ(Config().spawnItemNameDic.size(), 1u);
    EXPECT_EQ(Config().GetSpriteName(3, "zht"), "繁");
    EXPECT_EQ(Config().GetSpriteName(3, "fr"), "English");
    EXPECT_EQ(Config().GetSpriteName(2), "");
    I18n::I().SetCurrentLanguageExtend(SystemLanguageExtend::ChineseSimplified);
    EXPECT_EQ(Config().GetSpriteName(3), "简");
    I18n::I().SetCurrentLanguageExtend(SystemLanguageExtend::Thai);
    EXPECT_EQ(Config().GetSpriteName(3), "English");
    I18n::I().SetCurrentLanguageExtend(SystemLanguageExtend::Turkish); // the table has no column for it
    EXPECT_EQ(Config().GetSpriteName(3), I18n::I().GetText("SpriteName_3"));
    EXPECT_EQ(Config().GetSpawnItemCfgForSpriteName(0, "yumao")->tag, (std::vector{51, 19}));
    EXPECT_EQ(Config().GetSpawnItemCfgForSpriteName(1, "yumao"), nullptr);
}

TEST_F(Tables, RacePicturesDoNotRepeatUntilTheirLibraryRunsOut) {
    tables["RandomLibSet"] = R"([{"randomLibID": 1, "sublevelGroup": [1, 2, 3]}])";
    std::vector<int> shown;
    for (int race = 0; race < 4; ++race) {
        Boot();
        shown.push_back(Config().GetPVPLevelNames(0).at(0).ids.at(0));
    }
    EXPECT_EQ(std::set(shown.begin(), shown.begin() + 2), (std::set{1, 2}));
    EXPECT_EQ(shown[2], 3);
    EXPECT_EQ(shown[3], shown[0]);
    EXPECT_EQ(*Config().GetPVPLibCahce(1), std::vector{shown[0]});
}

TEST_F(Tables, ARaceCopesWithLibrariesThatComeAndGo) {
    Boot();
    EXPECT_EQ(Config().GetPVPLevelSet(-1), &Config().pvpLevelSet.back());
    EXPECT_EQ(Config().GetPVPLevelSet(5), &Config().pvpLevelSet.back());
    tables["RandomLibSet"] = R"([{"randomLibID": 9, "sublevelGroup": [1]}])";
    Boot();
    ExpectError("1was null");
    const auto rounds = Config().GetPVPLevelNames(LevelSet{.randomLibID = {{9, 1}}});
    EXPECT_EQ(rounds.at(0).names, std::vector<std::string>{"01_skating"});
}

TEST_F(Tables, PricesComeFromTheHostAndEachAnswerAsksForARestore) {
    host.Silence(SystemDefine::GetPriceCode);
    Config().ReadConfig();
    EXPECT_EQ(host.Count(SystemDefine::GetPriceCode), 1);
    for (const char* text : {R"([{"sku": "vip", "price": "€2"}])", "", "[{", "null"})
        host.Send(SystemDefine::GetPriceCode, 0, text);
    host.Send(SystemDefine::Scan_GetItemNum, 0, R"({"maxNum": 4, "minNum": 2})");
    Frames(5);
    EXPECT_EQ(Config().priceConfigs.at(0).price, "€2");
    EXPECT_EQ(Config().scanGetGoalItemNum.maxNum, 4);
    EXPECT_EQ(host.Count(SystemDefine::Restore), 4);
}

} // namespace
} // namespace vistrel
