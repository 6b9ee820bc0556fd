#include "core/config/RaceStore.h"

#include "core/base/Debuger.h"
#include "core/base/Lists.h"
#include "core/base/Search.h"
#include "core/base/StringExtension.h"
#include "core/config/ReadTable.h"
#include "engine/base/Random.h"
#include "engine/io/Resources.h"

namespace vistrel {
namespace {

constexpr int headCount = 22;

} // namespace

void RaceStore::ReadRaceTables() {
    pvpLibTable = ReadResourcesCfg<std::vector<RandomLibSet>>("RandomLibSet");
    pvpLevelSet = ReadResourcesCfg<std::vector<LevelSet>>("LevelSet");
    pvpSublevelSet = ReadResourcesCfg<std::vector<SublevelSet>>("SubLevelSet");
    rankAIRule1_different = ReadResourcesCfg<std::vector<RankAIRuleGroup>>("RankAIRule1");
    rankAIRule2_different = ReadResourcesCfg<std::vector<RankAIRuleGroup>>("RankAIRule2");
    RankGiftConfigs = ReadResourcesCfg<std::vector<RankGiftCfg>>("PVPRewards");
    ReadNameLib();
}

void RaceStore::ReadNameLib() {
    const std::string text = Resources::I().Read("Configs/Names").value_or("");
    NameLib = Split(ReplaceAll(ReplaceAll(text, "\r\n", "\n"), "\r", "\n"), '\n');
    // The last line's ending begins no further line.
    if (!NameLib.empty() && NameLib.back().empty())
        NameLib.pop_back();
}

const LevelSet* RaceStore::GetPVPLevelSet(int levelid) const {
    if (pvpLevelSet.empty())
        return nullptr;
    return levelid >= 0 && levelid < std::ssize(pvpLevelSet) ? &pvpLevelSet[levelid] : &pvpLevelSet.back();
}

const RandomLibSet* RaceStore::GetPVPLib(int libID) const {
    return FindRow(pvpLibTable, &RandomLibSet::randomLibID, libID);
}

const SublevelSet* RaceStore::GetPvPSublevelSetForSublevelId(int sublevelId) const {
    return FindRow(pvpSublevelSet, &SublevelSet::SublevelId, sublevelId);
}

std::string RaceStore::GetRandomName() const {
    return NameLib.empty() ? "" : NameLib[Random::Range(0, static_cast<int>(NameLib.size()))];
}

void RaceStore::ReadOrCreateInfo_PVPLibCache() {
    shownPictures.Read();
    const size_t savedCount = pvpLibCache.size();
    for (const RandomLibSet& library : pvpLibTable)
        if (!GetPVPLibCahce(library.randomLibID))
            pvpLibCache.push_back({.libID = library.randomLibID});
    if (pvpLibCache.size() != savedCount)
        WritePVPLibCache();
}

std::vector<LevelSetInfo> RaceStore::GetPVPLevelNames(int levelid) {
    const LevelSet* set = GetPVPLevelSet(levelid);
    return set ? GetPVPLevelNames(*set) : std::vector<LevelSetInfo>();
}

std::vector<LevelSetInfo> RaceStore::GetPVPLevelNames(const LevelSet& set) {
    std::vector<LevelSetInfo> rounds;
    for (const std::vector<int>& libraries : set.randomLibID) {
        LevelSetInfo round{.round = static_cast<int>(rounds.size())};
        for (const int libID : libraries) {
            if (const SublevelSet* picture = DrawPicture(libID)) {
                round.ids.push_back(picture->SublevelId);
                round.names.push_back(picture->SublevelName);
            }
        }
        rounds.push_back(std::move(round));
    }
    WritePVPLibCache();
    return rounds;
}

const SublevelSet* RaceStore::DrawPicture(int libID) {
    const RandomLibSet* library = GetPVPLib(libID);
    const std::vector<int>* shown = GetPVPLibCahce(libID);
    if (!library || library->sublevelGroup.empty() || !shown) {
        Debuger::LogError(libID, "was null");
        return nullptr;
    }
    const std::vector<int> unseen = StringExtension::Filter(library->sublevelGroup, *shown);
    int pick = 0;
    if (unseen.empty()) {
        // The one that was shown longest ago, of those that the library still has.
        pick = *std::ranges::find_first_of(*shown, library->sublevelGroup);
        ClearPVPLibCache(libID);
    } else {
        // A library's last picture is kept for last.
        pick = unseen[Random::Range(0, static_cast<int>(unseen.size()) - 1)];
    }
    AddNameToPVPLibCache(libID, pick);
    return GetPvPSublevelSetForSublevelId(pick);
}

std::vector<int>* RaceStore::GetPVPLibCahce(int libID) {
    PVPLibCache* cache = FindRow(pvpLibCache, &PVPLibCache::libID, libID);
    return cache ? &cache->libGroups : nullptr;
}

void RaceStore::ClearPVPLibCache(int libID) {
    if (std::vector<int>* shown = GetPVPLibCahce(libID))
        shown->clear();
}

void RaceStore::AddNameToPVPLibCache(int libID, int sublevelId) {
    if (std::vector<int>* shown = GetPVPLibCahce(libID))
        AddOnce(*shown, sublevelId);
}

void RaceStore::ReadOrCreateInfo_RankInfos() {
    if (!ranking.Read() && !rankAIRule1_different.empty())
        SetRankInfos_Different(CreateRobots(rankAIRule1_different));
}

std::vector<RankInfo> RaceStore::CreateRobots(const std::vector<RankAIRuleGroup>& rules) const {
    std::vector<RankInfo> robots;
    for (const RankAIRuleGroup& group : rules)
        for (int i = 0; i < group.robotNum; ++i)
            robots.push_back({.groupID = group.id, .name = GetRandomName(), .headIndex = Random::Range(0, headCount)});
    return robots;
}

void RaceStore::SetRankInfos_Different(std::vector<RankInfo> robots) {
    rankInfos.different = std::move(robots);
    WriteRankInfos();
}

// Spares: nothing in the game calls these.
const SublevelSet* RaceStore::GetPvPSublevelSetForName(std::string_view name) const {
    return FindRow(pvpSublevelSet, &SublevelSet::SublevelName, name);
}

} // namespace vistrel
