#pragma once

#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/PathUtilsEx.h"
#include "core/config/ConfigurationManager.h"
#include "engine/data/Files.h"
#include "engine/data/Record.h"
#include "engine/io/Resources.h"
#include "support/GameTest.h"

namespace vistrel {

// A game of which only the configuration is read, with access to its tables and save files.
class StoreTest : public GameTest {
public:
    using Files = std::map<std::string, std::string>;

    static ConfigurationManager& Config() { return ConfigurationManager::I(); }

    // Starts anew on the same saves, with `tables` in place of the shipped ones.
    void Boot() {
        Restart();
        for (const auto& [name, text] : tables)
            Resources::I().Override(TablePath(name), text);
        Config().ReadConfig();
    }

    // The museum's tables are named with their folder.
    static std::string TablePath(const std::string& name) {
        return name.starts_with("Json/") ? name : "Configs/" + name;
    }

    // "A" has the museum's first pets, staff and tasks, and "E" the second of each. It lasts over restarts.
    static void UseMuseumOption(std::string_view letter) {
        KeyValueUtils::SetString(Concat("ABTestOption_", ABTest_022::key), letter);
    }

    // Adds that floor to the save, open, in place of a locked one.
    static FloorInfo& OpenFloor(int id) {
        std::vector<FloorInfo>& floors = Config().webMuseumFloorInfos.infos;
        std::erase_if(floors, [&](const FloorInfo& floor) { return floor.id == id; });
        return floors.emplace_back(Config().CreateFloorData(*Config().GetWebMuseumConfig(id), true));
    }

    static std::string PathOf(std::string_view save) { return Concat(PathUtilsEx::SavedDir(), save); }
    static Json Saved(std::string_view save) {
        return Json::Parse(files::Read(PathOf(save)).value_or("")).value_or(nullptr);
    }

    // All saves and their backups, by file name.
    static Files AllSaves() {
        Files saves;
        for (const std::string& name : files::List(PathUtilsEx::FilesDir()))
            saves[name] = files::Read(Concat(PathUtilsEx::FilesDir(), '/', name)).value_or("");
        return saves;
    }

    static std::string TableOf(std::initializer_list<const char*> assetNames) {
        std::vector<NormalLevelConfig> rows;
        for (const char* name : assetNames)
            rows.push_back({.levelID = static_cast<int>(rows.size()) + 1, .assetName = name});
        return ToJsonText(rows);
    }

    static void Pass(NormalLevelInfo& entry, int stars) {
        entry.unlockLevel = entry.passLevel = true;
        entry.starCount = stars;
    }

    // A letter for each level: '-' locked, 'o' open, 'P' open and passed, 'x' passed but locked.
    template <class Info> static std::string Letters(const LevelInfosOf<Info>& progress) {
        std::string letters;
        for (const auto& entry : progress.infos)
            letters += entry->passLevel ? (entry->unlockLevel ? 'P' : 'x') : (entry->unlockLevel ? 'o' : '-');
        return letters;
    }

    std::map<std::string, std::optional<std::string>> tables;
};

} // namespace vistrel
