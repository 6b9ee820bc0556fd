#pragma once

#include "core/config/LevelRecords.h"
#include "core/config/RuleRecords.h"

namespace vistrel {

// The level tables of all modes. Look-ups give the held row, or null; a name matches by its head unless said otherwise.
class LevelTables {
public:
    using Level = NormalLevelConfig;

    const Level* GetWebAssetConfig_Halloween(int levelID) const { return WithID(halloweenLevelConfig, levelID); }
    const Level* GetWebAssetConfig_Christmas(int levelID) const { return WithID(christmasLevelConfig, levelID); }
    const Level* GetWebAssetConfig_Decode(int chapterID, int levelID) const;
    const Level* GetWebAssetConfig_Decode(int levelID) const;
    const Level* GetWebAssetConfig_Decode(std::string_view assetName) const;
    const ChapterConfig* GetChapterConfig_FindHide(int chapterID) const;

    // The id of the level's chapter, or 0.
    int GetWebAssetConfig_DecodeChapter(std::string_view assetName) const;
    // Its number among all find-hidden levels, from 1.
    int GetFindHidePosition(int chapter, int levelID) const;

    static const Level* GetCfgByAssetName(const std::vector<Level>& levels, std::string_view name);
    static const Level* GetCfgByAssetName(const std::vector<DecodeChapterConfig>& chapters, std::string_view name);
    // This one matches the whole name.
    static const Level* GetCfgByAssetName(const std::vector<ChapterConfig>& chapters, std::string_view name);

    // How reports name a find-objects level: "f-3" is the third free one, "v-2" the second ad level.
    std::string GetAdjustStrByID_FindObj(int levelID) const;
    bool IsFreeLevel_FinObj(int levelID) const { return levelID <= fcount_findobj; }
    void SetAdjustCount_FindObj(int count) { fcount_findobj = count; }

    std::vector<Level> findObjConfig;
    std::vector<ChapterConfig> findHideConfig;
    std::vector<Level> differentConfig;
    std::vector<DecodeChapterConfig> decodeConfig;
    std::vector<Level> bigMapConfig;
    std::vector<BigMapPassCondition> bigMapPassLevelConfig;
    std::vector<Level> halloweenLevelConfig;
    std::vector<Level> christmasLevelConfig;
    std::vector<FestivalChapterConfig> festivalChapterConfigs;

    // The asset name of the last level before the last decode chapter.
    std::string decodeLastNormalLevelName;
    // How many find-objects levels are no ad levels; the level list sets it.
    int fcount_findobj = 0;

    // Spares: nothing in the game calls these.
    const Level* GetWebAssetConfig_FindObj(int levelID) const { return WithID(findObjConfig, levelID); }
    const Level* GetWebAssetConfig_Different(int levelID) const { return WithID(differentConfig, levelID); }
    const Level* GetWebAssetConfig_BigMap(int levelID) const { return WithID(bigMapConfig, levelID); }
    const Level* GetWebAssetConfig_FindHide(int chapterID, int levelID) const;
    int GetWebAssetConfig_FindHideChapter(std::string_view assetName) const;
    // By the whole name.
    const Level* GetNormorlLevelConfigByAssetName(std::string_view assetName) const;

protected:
    static const Level* WithID(const std::vector<Level>& levels, int levelID);
};

} // namespace vistrel
