#pragma once

#include "core/config/EndlessRecords.h"

#include <map>

namespace vistrel {

// The rounds of the endless mode, the things that it shows and their names. Look-ups give null when they find nothing.
class EndlessTables {
public:
    // The bundle with their pictures, of the group GroupType_Common.
    static constexpr const char* pictures = "publicspriteslice.vexel3d";

    // That of the ConfigurationManager.
    static EndlessTables& I();

    // Only menu 0 has items.
    const std::vector<SpawnItemConfig>* GetSpawnItemCfgForMenuID(int menuID) const;
    const SpawnItemConfig* GetSpawnItemCfgForSpriteName(int menuID, std::string_view spriteName) const;
    // In the current language; or in "zhs", "zht" or, for any other `language`, English.
    std::string GetSpriteName(int id, std::string_view language = {}) const;

    // Lines of: name, needrefresh, tags. There is no header.
    static std::vector<SpawnItemConfig> ParseSpawnItemConfigs(std::string_view csv);
    // Of the shipped table of that name, or else of the one that the cloud may renew. Logs a table that is empty.
    static std::vector<SpawnItemConfig> ParseSpawnItemConfigs(const std::string& name, bool fromResources);
    // A header, then lines of: id, the names of MultiName. Of two lines with one id, the first counts.
    static std::map<int, MultiName> ParseSpawnItemNames(std::string_view csv);

    std::vector<SpriteRefreshConfig> spriteRefreshConfigs;
    std::vector<SpriteRefreshConfig_infinite> infiniteSpriteRefreshConfigs;
    std::vector<SpawnItemConfig> spawnItemCfg_infinite;
    std::map<int, MultiName> spawnItemNameDic;

    // Spares: nothing in the game calls these.
    const SpriteRefreshConfig* GetSpriteRefreshConfigForID(int menuID, int levelID) const;

protected:
    void ReadEndlessTables();
};

} // namespace vistrel
