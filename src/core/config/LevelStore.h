#pragma once

#include "core/config/LevelTables.h"
#include "core/config/ListedLevels.h"

namespace vistrel {

// The player's way through the levels of every mode: the saves, the rules that open levels, and the counters.
// Who changes an entry calls its mode's writer.
class LevelStore : public LevelTables {
public:
    // That of the ConfigurationManager.
    static LevelStore& I();

    using Entry = std::shared_ptr<NormalLevelInfo>;
    using DecodeEntry = std::shared_ptr<DecodeLevelInfo>;
    using LimitTimeEntry = std::shared_ptr<LimitTimeLevelInfo>;

    // What may be read again while the game runs. Find hidden and decode merge their saves too.
    void ReadFindHideConfig();
    void ReadDecodeConfig();
    void ReadBigMapConfig();
    void ReadBigMapInfo();
    void ReadFestivalChapterConfig(bool force);

    // Entries by the head of an asset name; null when there is none.
    Entry GetWebLevelInfo_FindHideForName(std::string_view name) const { return levelInfos_findHide.Find(name); }
    DecodeEntry GetWebLevelInfo_DecodeForName(std::string_view name) const { return levelInfos_decode.Find(name); }
    DecodeEntry GetWebLevelInfo_FestivalForName(std::string_view name) const { return festivalInfos.Find(name); }
    LimitTimeEntry GetWebLevelInfo_LimitTimeForName(std::string_view name) const {
        return levelInfos_limitTime.Find(name);
    }
    DecodeEntry GetWebLevelInfo_DecodeByLevelID(int levelID) const;
    DecodeEntry GetFirstUnPassedDecodeLevelInfo() const;
    LimitTimeEntry AddWebLevelInfo_LimitTimeForName(std::string name);

    void WriteFindObjInfo() const { levelInfos_findObj.Write(); }
    void WriteFindHideinfo() const { levelInfos_findHide.Write(); }
    void WriteDifferentInfo() const { levelInfos_different.Write(); }
    void WriteBigMapInfo() const { levelInfos_BigMap.Write(); }
    void WriteDecodeInfo() const { levelInfos_decode.Write(); }
    void WriteFestivalInfo() const { festivalInfos.Write(); }
    void WriteLimitTimeInfo() const { levelInfos_limitTime.Write(); }
    void WriteChapterinfo() const { chapters.Write(); }
    // Notes that a level's reward package was taken. `type` is "FindObj", "Decode", "ClassicPuzzle" and so on.
    void WritePacakgeAcquired(std::string_view type, std::string_view name);

    // Each opens the next level when the open ones before it are passed.
    void CheckUnlockNextLevel_FindObj(bool autoSave);
    void CheckUnlockNextLevel_FindHide(bool autoSave);
    void CheckUnlockNextLevel_Different(bool autoSave);
    void CheckUnlockNextLevel_BigMap(bool autoSave);
    void CheckUnlockNextLevel_Decode(bool autoSave);
    void CheckUnlockNextLevel_Halloween(bool autoSave);
    void CheckUnlockNextLevel_Christmas(bool autoSave);
    void CheckFindHideChapterUnlock();

    void UnlockLevel_FindHide(std::string_view name) { levelInfos_findHide.Unlock(name, false); }
    void UnlockLevel_Decode(std::string_view name, bool autoSave) { levelInfos_decode.Unlock(name, autoSave); }
    void UnlockLevel_Festival(std::string_view name, bool autoSave) { festivalInfos.Unlock(name, autoSave); }
    void UnlockLevel_LimitTime(std::string_view name) { levelInfos_limitTime.Unlock(name, true); }
    // The position of the first level that it opened, or -1.
    int UnlockAllLevel_LimitTime();
    void UnlockAllADLevelInfo();

    // Open levels, or with `onlyUnlock` false those that are passed too.
    int GetMaxLevel_FindObj(bool onlyUnlock) const { return levelInfos_findObj.LevelCount(onlyUnlock); }
    int GetMaxLevel_FindHide(bool onlyUnlock) const { return levelInfos_findHide.LevelCount(onlyUnlock); }
    int GetMaxLevel_Different(bool onlyUnlock) const { return levelInfos_different.LevelCount(onlyUnlock); }
    int GetMaxLevel_Decode(bool onlyUnlock) const { return levelInfos_decode.LevelCount(onlyUnlock); }
    int GetPassedLevelCount() const { return CountMainLevels(false); }

    int GetFindHideChapterStar(int chapterID) const;
    // Levels with at least that many stars; of all chapters when `chapterId` is below 1.
    int GetDecodePassedLevelQuantity(int chapterId, int starQuantity) const;
    bool IsPassedDecodeLevel(int levelID) const;
    bool DecodeLevelUnlockd(int levelID) const;

    Progress<NormalLevelInfo> levelInfos_findObj{"WebLevelInfo_FindObj", "levelInfos_findObj"};
    Progress<NormalLevelInfo> levelInfos_findHide{"WebLevelInfo_FindHide", "levelInfos_findHide"};
    Progress<NormalLevelInfo> levelInfos_different{"WebLevelInfo_Different", "levelInfos_different"};
    Progress<NormalLevelInfo> levelInfos_BigMap{"WebLevelInfo_BigMap", "levelInfos_BigMap"};
    Progress<DecodeLevelInfo> levelInfos_decode{"WebLevelInfo_Decode", "levelInfos_decode"};
    Progress<FestivalLevelInfo> festivalInfos{"FestivalInfo", "festivalInfos"};
    Progress<LimitTimeLevelInfo> levelInfos_limitTime{"WebLevelInfo_LimitTime", "levelInfos_limitTime"};

private:
    Saved<std::vector<ChapterInfo>> chapters{"ChapterInfo_FindHide", "chapterInfos"};

public:
    std::vector<ChapterInfo>& chapterInfos = *chapters; // of find hidden, at chapterID - 1

    // The levels that have come since the last start.
    std::vector<Entry> NewLevelsInfo;
    bool HasNewLevel_FindObj = false;
    bool HasNewLevel_FindHide = false;
    bool HasNewLevel_Different = false;
    bool HasNewLevel_BigMap = false;
    bool HasNewLevel_Decode = false;

    // The repairs. What follows `fixGame` are the names by which the other modes have the same.
    static constexpr const char* Path_FixGameConfig = "Configs/WebFixGameConfig_Android";
    ListedLevels fixGame{Path_FixGameConfig, "WebLevelInfo_FixGame", "FixGameData"};
    std::vector<Level>& fixGameConfig = fixGame.levels;
    Progress<DecodeLevelInfo>& levelInfos_fixGame = fixGame.progress;
    void ReadFixGameConfig() { fixGame.Read(); }
    int GetMaxLevel_FixGame(bool onlyUnlock) const { return fixGame.progress.LevelCount(onlyUnlock); }

    // Spares: nothing in the game calls these.
    Entry GetWebLevelInfo_FindObjForName(std::string_view name) const { return levelInfos_findObj.Find(name); }
    Entry GetWebLevelInfo_DifferentForName(std::string_view name) const { return levelInfos_different.Find(name); }
    Entry GetWebLevelInfo_BigMapForName(std::string_view name) const { return levelInfos_BigMap.Find(name); }
    std::string LevelInfoPath_FindObj() const { return levelInfos_findObj.Path(); }
    std::string LevelInfoPath_FindHide() const { return levelInfos_findHide.Path(); }
    std::string LevelInfoPath_Different() const { return levelInfos_different.Path(); }
    std::string LevelInfoPath_BigMap() const { return levelInfos_BigMap.Path(); }
    std::string LevelInfoPath_Decode() const { return levelInfos_decode.Path(); }
    std::string LevelInfoPath_Festival() const { return festivalInfos.Path(); }
    std::string LevelInfoPath_LimitTime() const { return levelInfos_limitTime.Path(); }
    std::string ChapterInfoPath() const { return chapters.Path(); }
    void UnlockLevel_FindObj(std::string_view name) { levelInfos_findObj.Unlock(name, false); }
    void UnlockLevel_Different(std::string_view name) { levelInfos_different.Unlock(name, false); }
    int GetUnlockedLevelCount() const { return CountMainLevels(true); }
    int GetDecodeStarCount() const { return levelInfos_decode.StarCount(); }
    int GetFestivalStarCount() const { return festivalInfos.StarCount(); }
    int GetFindObjThreeStarPassedQuantity() const { return levelInfos_findObj.ThreeStarCount(); }
    int GetDifferentThreeStarPassedQuantity() const { return levelInfos_different.ThreeStarCount(); }
    const Level* GetWebAssetConfig_FixGame(int levelID) const { return WithID(fixGame.levels, levelID); }
    DecodeEntry GetWebLevelInfo_FixGameForName(std::string_view name) const { return fixGame.progress.Find(name); }
    void WriteFixGameInfo() const { fixGame.progress.Write(); }
    std::string FixGamePath() const { return fixGame.progress.Path(); }
    void CheckUnlockNextLevel_FixGame(bool autoSave) { fixGame.UnlockNextLevel(autoSave); }
    void UnlockLevel_FixGame(std::string_view name, bool autoSave) { fixGame.progress.Unlock(name, autoSave); }
    int GetFixgameStarCount() const { return fixGame.progress.StarCount(); }
    // Closes the gaps before the furthest open decode level.
    void CheckDecodeLevelUnlock();
    // With three stars each.
    bool PassedAllFindHideLevel(int chapterID) const;
    int GetDecodeLevelStarQuantity(int chapterId) const;
    int GetDecodeUnlockedLevelQuantity(int chapterId) const;

protected:
    void ReadAllModeConfig();
    void ReadOrCreateAllModeInfo();
    void ReadAllFesivalConfig();

private:
    template <class Info>
    bool ReadAndMerge(Progress<Info>& progress, std::span<const Level> levels, const MergeRule& rule,
                      bool& hasNewLevel);
    void ReadAndWriteFindHideModeInfo();
    void ReadAndWriteDecodeModeInfo();
    void ReadLimitTimeLevelsInfo();
    void ReadOrCreateInfo_ChapterInfo();
    int CountMainLevels(bool onlyUnlock) const;
};

} // namespace vistrel
