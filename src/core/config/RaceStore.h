#pragma once

#include "core/config/RaceRecords.h"
#include "core/config/SaveFile.h"

namespace vistrel {

// The tables of the differences race, the memory that keeps its pictures from repeating, and the robots of its
// ranking. Look-ups give null when they find nothing.
class RaceStore {
public:
    // That of the ConfigurationManager.
    static RaceStore& I();

    // By position; the last one for every other number.
    const LevelSet* GetPVPLevelSet(int levelid) const;
    const RandomLibSet* GetPVPLib(int libID) const;
    const SublevelSet* GetPvPSublevelSetForSublevelId(int sublevelId) const;
    std::string GetRandomName() const;

    // Chooses the pictures of every round, and saves that they have been shown.
    std::vector<LevelSetInfo> GetPVPLevelNames(int levelid);
    std::vector<LevelSetInfo> GetPVPLevelNames(const LevelSet& set);

    // These three do not write.
    std::vector<int>* GetPVPLibCahce(int libID);
    void ClearPVPLibCache(int libID);
    void AddNameToPVPLibCache(int libID, int sublevelId);

    // A field of robots without points.
    std::vector<RankInfo> CreateRobots(const std::vector<RankAIRuleGroup>& rules) const;
    void SetRankInfos_Different(std::vector<RankInfo> robots);

    std::vector<RandomLibSet> pvpLibTable;
    std::vector<LevelSet> pvpLevelSet;
    std::vector<SublevelSet> pvpSublevelSet;
    std::vector<RankAIRuleGroup> rankAIRule1_different;
    std::vector<RankAIRuleGroup> rankAIRule2_different;
    std::vector<RankGiftCfg> RankGiftConfigs;
    std::vector<std::string> NameLib;

private:
    void ReadNameLib();
    const SublevelSet* DrawPicture(int libID);

    Saved<std::vector<PVPLibCache>> shownPictures{"PVPLibCache", "pvpLibCache"};
    Saved<RankInfos> ranking{"RankInfos", "rankInfos"};

public:
    std::vector<PVPLibCache>& pvpLibCache = *shownPictures;
    void WritePVPLibCache() const { shownPictures.Write(); }
    RankInfos& rankInfos = *ranking;
    void WriteRankInfos() const { ranking.Write(); }

    // Spares: nothing in the game calls these.
    const SublevelSet* GetPvPSublevelSetForName(std::string_view name) const;
    std::string PVPLibCachePath() const { return shownPictures.Path(); }
    std::string RankInfosPath() const { return ranking.Path(); }

protected:
    void ReadRaceTables();
    void ReadOrCreateInfo_PVPLibCache();
    void ReadOrCreateInfo_RankInfos();
};

} // namespace vistrel
