#include "app/checks/CheckTables.h"

#include "app/checks/CheckPlayerTables.h"
#include "core/base/ABTests.h"
#include "core/base/Search.h"
#include "core/base/StringExtension.h"
#include "core/base/SystemDefine.h"
#include "core/config/EndlessTables.h"
#include "core/config/LevelMode.h"
#include "core/config/LevelTables.h"
#include "core/config/RaceRecords.h"
#include "core/content/CheckedTable.h"
#include "core/content/FindObjConfig.h"
#include "core/content/LevelRecords.h"
#include "core/content/ResourcesUtils.h"
#include "core/content/SpriteManager.h"
#include "engine/data/Files.h"
#include "engine/data/Record.h"
#include "engine/io/Bundle.h"
#include "engine/io/Resources.h"

#include <set>

namespace vistrel {
namespace {

using Level = NormalLevelConfig;
using Levels = std::vector<Level>;

// What the check needs to know of a mode that can be played.
struct PlayableMode {
    const char* group;
    int (*countTargets)(const Json& description);
};

constexpr PlayableMode findObjMode{ResourcesUtils::GroupType_FindObj, [](const Json& description) -> int {
                                       return std::ranges::count_if(FromJson<FindObjConfig>(description).clipInfos,
                                                                    &FindObjClipInfo::IsTarget);
                                   }};

int CountHiddenThings(const Json& description) {
    return std::ranges::count_if(FromJson<LevelTextureConfig>(description).part, [](const ClipSiteInfo& piece) {
        return piece.name != "puzzle" && piece.name.find("2-") == piece.name.npos;
    });
}

int CountDifferences(const Json& description) {
    return static_cast<int>(FromJson<LevelTextureConfig>(description).part.size());
}

constexpr PlayableMode findHideMode{ResourcesUtils::GroupType_FindHide, CountHiddenThings};
constexpr PlayableMode differentMode{ResourcesUtils::GroupType_Different, CountDifferences};

// The floors of the museum open the levels of decode up to this id, and each should have something to open.
constexpr int lastMuseumLevel = 79;

// The merge of some modes reads "7" and "07" as one head.
std::string PlainHead(std::string_view name) {
    const std::string head = StringExtension::Head(name);
    const std::optional<int> number = ParseInt(head);
    return number ? Concat(*number) : head;
}

// Gives the path of the bundle.
template <class T>
std::string RequireBundle(const CheckedTable<T>& table, std::string_view name, std::string_view group) {
    const std::string path =
        LocateContent(ResourcesUtils::GetLevelStreamingPathByName(name, group), "levels_bytes", name);
    table.Require(!path.empty(), "there is no bundle ", name);
    return path;
}

// The preview and the bundle, whose path it gives.
template <class T> std::string RequireFiles(const CheckedTable<T>& table, const Level& level, std::string_view group) {
    const std::string preview = ResourcesUtils::GetLevelShowingCompletelyName(level.showingImgName, group);
    const std::string previewPath = ResourcesUtils::GetImageStreamingPathByName(preview, group);
    table.Require(!LocateContent(previewPath, "images", preview).empty(), "there is no preview ", preview);
    return RequireBundle(table, ResourcesUtils::GetLevelAssetCompletelyName(level.assetName, group), group);
}

class TableCheck {
public:
    std::vector<std::string> Run() {
        CheckLists();
        CheckChapters();
        CheckFestivals();
        CheckBigMaps();
        CheckStarThresholds();
        CheckRace();
        CheckRewards();
        CheckEndless();
        CheckPlayerTables(problems);
        for (const ContentChecks::Check check : ContentChecks::I().checks)
            check(problems);
        return problems;
    }

private:
    template <class Row> CheckedTable<std::vector<Row>> List(std::string path) { return {std::move(path), problems}; }

    void CheckLists() {
        const auto findObj = List<Level>(SystemDefine::Path_LocalFindObjConfig);
        CheckLevels(findObj, findObj.rows, {GameType::FindObj});
        CheckSequence(findObj, findObj.rows);
        for (const Level& level : findObj.rows)
            CheckPicture(findObj, level, ConditionOf(level, stars.rows.findObj), findObjMode);

        const auto different = List<Level>(SystemDefine::Path_LocalDifferentConfig);
        CheckLevels(different, different.rows, {GameType::Different});
        CheckSequence(different, different.rows);
        for (const Level& level : different.rows)
            CheckPicture(different, level, ConditionOf(level, stars.rows.different), differentMode);

        for (const LevelMode* mode : LevelModes::I().All()) {
            if (mode->table.empty())
                continue;
            const auto table = List<Level>(std::string(mode->table));
            CheckLevels(table, table.rows, {mode->gameType});
            CheckSequence(table, table.rows);
            for (const Level& level : table.rows)
                RequireFiles(table, level, mode->name);
        }
    }

    void CheckChapters() {
        const auto findHide = List<ChapterConfig>(SystemDefine::Path_LocalFindHideConfig);
        CheckLevels(findHide, AllLevels(findHide.rows), {GameType::FindHide});
        int id = 0;
        int starsBefore = 0;
        for (const ChapterConfig& chapter : findHide.rows) {
            ++id;
            findHide.Require(chapter.chapterID == id, "chapter ", chapter.chapterID, " should have the id ", id);
            findHide.Require(chapter.unlockStar <= starsBefore, "chapter ", id, " asks for more stars than there are");
            starsBefore = 3 * static_cast<int>(chapter.levels.size());
            CheckSequence(findHide, chapter.levels);
            for (const Level& level : chapter.levels)
                CheckPicture(findHide, level, ConditionOf(level, stars.rows.findHide), findHideMode);
        }

        const auto decode = List<DecodeChapterConfig>(SystemDefine::Path_LocalDecodeConfig);
        const Levels& levels = decodeLevels = AllLevels(decode.rows);
        CheckLevels(decode, levels, {GameType::Decode, GameType::ClassicPuzzle, GameType::FindHide});
        decode.RequireUnique(decode.rows, "chapter", &DecodeChapterConfig::chapterID);
        decode.RequireUnique(levels, "level id", &Level::levelID);
        decode.Require(decode.rows.size() >= 2, "needs two chapters");
        for (int id = 1; id <= lastMuseumLevel; ++id)
            decode.Require(FindRow(levels, &Level::levelID, id), "no level has the id ", id);
        for (const DecodeChapterConfig& chapter : decode.rows)
            decode.Require(!chapter.levels.empty(), "chapter ", chapter.chapterID, " has no levels");
        CheckScenesAndPuzzles(decode, levels);
    }

    void CheckFestivals() {
        const auto halloween = List<Level>("Configs/Festival_HalloweenConfig_Android");
        const auto christmas = List<Level>("Configs/Festival_ChristmasConfig_Android");
        for (const auto* festival : {&halloween, &christmas}) {
            CheckLevels(*festival, festival->rows, {GameType::Decode, GameType::ClassicPuzzle});
            CheckSequence(*festival, festival->rows);
            CheckScenesAndPuzzles(*festival, festival->rows);
        }
        for (const Level& level : christmas.rows)
            christmas.Require(!LevelTables::GetCfgByAssetName(halloween.rows, level.assetName), "the head of ",
                              level.assetName, " is not unique: both festivals share a save");
        for (const auto* festival : {&halloween, &christmas})
            for (const Level& level : festival->rows)
                festival->Require(!LevelTables::GetCfgByAssetName(decodeLevels, level.assetName), "the head of ",
                                  level.assetName, " is not unique: its video would open a level of decode, too");

        const auto chapters = List<FestivalChapterConfig>("Configs/FestivalChapterConfig_021");
        chapters.RequireUnique(chapters.rows, "chapter", &FestivalChapterConfig::chapterID);
        for (const FestivalChapterConfig& chapter : chapters.rows)
            chapters.Require(chapter.modeType == FestivalChapterConfig::halloween ||
                                 chapter.modeType == FestivalChapterConfig::christmas,
                             "there is no festival ", chapter.modeType);
    }

    void CheckBigMaps() {
        const auto maps = List<Level>(ABTest_025::GetBigMapLevelConfigPath());
        const auto passes = List<BigMapPassCondition>(ABTest_025::GetBigMapPassLevelConfigPath());
        CheckLevels(maps, maps.rows, {GameType::BigMap});
        CheckSequence(maps, maps.rows);
        passes.RequireUnique(passes.rows, "level", &BigMapPassCondition::levelID);
        for (const Level& map : maps.rows) {
            RequireFiles(maps, map, ResourcesUtils::GroupType_BigMap);
            passes.Require(FindRow(passes.rows, &BigMapPassCondition::levelID, StringExtension::Head(map.assetName)),
                           map.assetName, " has no star thresholds");
        }
        for (const BigMapPassCondition& pass : passes.rows)
            passes.Require(LevelTables::GetCfgByAssetName(maps.rows, pass.levelID), "there is no level ", pass.levelID);
    }

    template <class T>
    void CheckLevels(const CheckedTable<T>& table, const Levels& levels, std::initializer_list<GameType> types) {
        table.RequireUnique(levels, "head", [](const Level& level) { return PlainHead(level.assetName); });
        for (const Level& level : levels) {
            const std::string& name = level.assetName;
            const bool isNumbered = ParseInt(StringExtension::HeadForSort(name, level.gameType)).has_value();
            table.Require(isNumbered && name.find('_') != name.npos && files::IsPlainName(name), '"', name,
                          "\" is not of the form 12_name");
            table.Require(std::ranges::count(types, level.gameType) > 0, name, " has the wrong game type");
            table.RequireText(level.levelName);
        }
    }

    // "Next level" looks for the id that is one higher.
    template <class T> void CheckSequence(const CheckedTable<T>& table, const Levels& levels) {
        int id = 0;
        for (const Level& level : levels) {
            ++id;
            table.Require(level.levelID == id, level.assetName, " should have the id ", id);
        }
    }

    // The game would fall back on another level's thresholds, which hides the mistake.
    const PassLevelCondition* ConditionOf(const Level& level, const std::vector<ModePassLevels>& groups) {
        const auto isOwn = [&](const PassLevelCondition& row) {
            return StringExtension::EqualsFirst(row.levelID, level.assetName);
        };
        for (const ModePassLevels& group : groups)
            if (const PassLevelCondition* condition = FindRow(group.levels, isOwn))
                return *usedConditions.insert(condition).first;
        stars.Require(false, level.assetName, " has no star thresholds");
        return nullptr;
    }

    template <class T> void CheckScenesAndPuzzles(const CheckedTable<T>& table, const Levels& levels) {
        for (const Level& level : levels) {
            const bool isScene = level.gameType == GameType::Decode;
            RequireFiles(table, level,
                         isScene ? ResourcesUtils::GroupType_Decode : ResourcesUtils::GroupType_ClassicPuzzle);
            if (isScene)
                ConditionOf(level, stars.rows.decode);
        }
    }

    // After the levels have claimed theirs.
    void CheckStarThresholds() {
        const PassLevelConfig& config = stars.rows;
        for (const auto* groups : {&config.findObj, &config.findHide, &config.different, &config.decode}) {
            stars.RequireUnique(AllLevels(*groups), "level", &PassLevelCondition::levelID);
            for (const ModePassLevels& group : *groups) {
                for (const PassLevelCondition& row : group.levels) {
                    stars.Require(usedConditions.contains(&row), "there is no level ", row.levelID);
                    stars.Require(row.oneValue > row.twoValue && row.twoValue > row.threeValue && row.threeValue >= 0,
                                  "each star of level ", row.levelID, " must leave fewer targets than the one before");
                }
            }
        }
    }

    template <class T>
    void CheckPicture(const CheckedTable<T>& table, const Level& level, const PassLevelCondition* condition,
                      const PlayableMode& mode) {
        const BundlePtr bundle = Bundle::Open(RequireFiles(table, level, mode.group));
        const Bundle::Entry* description = bundle ? bundle->Find("config") : nullptr;
        if (!table.Require(description, level.assetName, " has no description") || !condition)
            return;
        const int targets = mode.countTargets(Json::Parse(description->bytes).value_or(nullptr));
        stars.Require(condition->oneValue < targets, "the thresholds of ", level.assetName, " do not fit its ", targets,
                      " targets");
    }

    void CheckRace() {
        const auto pictures = List<SublevelSet>("Configs/SubLevelSet");
        pictures.RequireUnique(pictures.rows, "picture", &SublevelSet::SublevelId);
        pictures.RequireUnique(pictures.rows, "picture", &SublevelSet::SublevelName);
        for (const SublevelSet& picture : pictures.rows) {
            const char* bundles = ResourcesUtils::GroupType_PvpDifferent;
            RequireBundle(pictures, ResourcesUtils::GetLevelAssetCompletelyName(picture.SublevelName, bundles),
                          bundles);
            int timed = 0;
            for (const TimeOffsetGroup& group : picture.Group)
                timed += group.Group;
            pictures.Require(timed == picture.TargetNum, "the groups of ", picture.SublevelName,
                             " do not add up to its targets");
        }

        const auto libraries = List<RandomLibSet>("Configs/RandomLibSet");
        libraries.RequireUnique(libraries.rows, "library", &RandomLibSet::randomLibID);
        for (const RandomLibSet& library : libraries.rows) {
            libraries.Require(!library.sublevelGroup.empty(), "library ", library.randomLibID, " is empty");
            for (const int id : library.sublevelGroup)
                libraries.Require(FindRow(pictures.rows, &SublevelSet::SublevelId, id), "there is no picture ", id);
        }

        const auto races = List<LevelSet>("Configs/LevelSet");
        for (const LevelSet& race : races.rows) {
            races.Require(race.turnNum == std::ssize(race.randomLibID), "level ", race.levelID,
                          " needs a round for each opponent");
            for (const std::vector<int>& round : race.randomLibID)
                for (const int id : round)
                    races.Require(FindRow(libraries.rows, &RandomLibSet::randomLibID, id), "there is no library ", id);
        }

        for (const char* path : {"Configs/RankAIRule1", "Configs/RankAIRule2"}) {
            const auto rules = List<RankAIRuleGroup>(path);
            rules.RequireUnique(rules.rows, "group", &RankAIRuleGroup::id);
        }
        if (Trim(Resources::I().Read("Configs/Names").value_or("")).empty())
            problems.emplace_back("Configs/Names: is empty");
    }

    void CheckRewards() {
        const auto playerLevels = List<LevelBonusCfg>("Configs/LevelBonusConfig");
        playerLevels.RequireUnique(playerLevels.rows, "head", &LevelBonusCfg::bonusIndex);
        playerLevels.Require(std::ranges::is_sorted(playerLevels.rows, {}, &LevelBonusCfg::maxCount),
                             "the stars must grow from level to level");
        for (const LevelBonusCfg& level : playerLevels.rows)
            playerLevels.Require(SpriteManager::I().GetHead(level.bonusIndex) != nullptr, "there is no head ",
                                 level.bonusIndex);

        const auto gifts = List<RankGiftCfg>("Configs/PVPRewards");
        gifts.RequireUnique(gifts.rows, "reward", &RankGiftCfg::id);
        for (const RankGiftCfg& reward : gifts.rows) {
            for (const Gift& gift : reward.gifts) {
                gifts.RequireText(gift.nameKey);
                gifts.RequirePicture(SpriteManager::I().GetRankGiftSprite(gift.iconName), gift.iconName);
            }
        }
        const auto prices = List<LocalPriceConfig>("Configs/PriceConfig");
        prices.RequireUnique(prices.rows, "product", &LocalPriceConfig::id);
        const auto dial = List<DialClipConfig>("Configs/DialConfig");
        dial.RequireUnique(dial.rows, "wedge", &DialClipConfig::id);
    }

    void CheckEndless() {
        List<SpriteRefreshConfig>("Configs/SpriteRefreshConfig");
        const auto rounds = List<SpriteRefreshConfig_infinite>("Configs/SpriteRefreshConfig_infinite");
        rounds.RequireUnique(rounds.rows, "round", &SpriteRefreshConfig_infinite::id);

        const char* itemTable = "Configs/SpriteTagsConfig_infinite";
        const auto items = EndlessTables::ParseSpawnItemConfigs(Resources::I().Read(itemTable).value_or(""));
        const auto names =
            EndlessTables::ParseSpawnItemNames(Resources::I().Read("Configs/SpriteNameConfig").value_or(""));
        if (items.empty())
            problems.push_back(Concat(itemTable, ": is empty"));
        const BundlePtr pictures =
            Bundle::Open(RequireBundle(rounds, EndlessTables::pictures, ResourcesUtils::GroupType_Common));
        for (const SpawnItemConfig& item : items) {
            if (pictures && !pictures->Find(item.itemname, Bundle::Kind::Sprite))
                problems.push_back(Concat(itemTable, ": there is no picture of ", item.itemname));
            for (const int tag : item.tag)
                if (!names.contains(tag))
                    problems.push_back(Concat(itemTable, ": there is no name for tag ", tag, " of ", item.itemname));
        }
    }

    std::vector<std::string> problems;
    Levels decodeLevels;
    CheckedTable<PassLevelConfig> stars{"Configs/PassLevelConfig", problems};
    std::set<const PassLevelCondition*> usedConditions;
};

} // namespace

std::vector<std::string> CheckTables() {
    return TableCheck().Run();
}

} // namespace vistrel
