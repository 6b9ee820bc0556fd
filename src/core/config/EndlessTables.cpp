#include "core/config/EndlessTables.h"

#include "core/base/Search.h"
#include "core/base/SystemDefine.h"
#include "core/config/ReadTable.h"
#include "core/config/SpriteNameColumns.h"
#include "core/content/ResourcesUtils.h"
#include "engine/io/Resources.h"
#include "host/text/I18n.h"

namespace vistrel {
namespace {

// In the order of spriteNameColumns.
constexpr std::string MultiName::* nameFields[] = {
    &MultiName::zhs, &MultiName::en, &MultiName::zht, &MultiName::jp,  &MultiName::ko, &MultiName::ar,
    &MultiName::de,  &MultiName::es, &MultiName::fr,  &MultiName::idn, &MultiName::it, &MultiName::pt,
    &MultiName::ru,  &MultiName::th, &MultiName::vi,  &MultiName::ms,  &MultiName::pl};
static_assert(std::size(nameFields) == std::size(spriteNameColumns));

constexpr size_t fewestNameFields = 6;

// Null for a language that the table has no column for.
std::string MultiName::* FieldFor(std::string_view language) {
    if (!language.empty())
        return language == "zhs" ? &MultiName::zhs : language == "zht" ? &MultiName::zht : &MultiName::en;
    const SystemLanguageExtend current = I18n::I().CurrentLanguageExtend();
    if (current == SystemLanguageExtend::Chinese)
        return &MultiName::zht;
    const auto column = std::ranges::find(spriteNameColumns, current.tag);
    return column == std::end(spriteNameColumns) ? nullptr : nameFields[column - spriteNameColumns];
}

} // namespace

void EndlessTables::ReadEndlessTables() {
    spriteRefreshConfigs = ReadResourcesCfg<std::vector<SpriteRefreshConfig>>("SpriteRefreshConfig");
    infiniteSpriteRefreshConfigs =
        ReadResourcesCfg<std::vector<SpriteRefreshConfig_infinite>>("SpriteRefreshConfig_infinite");

    // The cloud may have a newer item table; what it sends counts from the next start.
    spawnItemCfg_infinite = ParseSpawnItemConfigs(SystemDefine::Path_SpriteTagsConfig_Infinite, false);
    spawnItemNameDic = ParseSpawnItemNames(Resources::I().Read("Configs/SpriteNameConfig").value_or(""));
}

std::vector<SpawnItemConfig> EndlessTables::ParseSpawnItemConfigs(const std::string& name, bool fromResources) {
    const std::string csv = fromResources ? Resources::I().Read("Configs/" + name).value_or("")
                                          : ResourcesUtils::GetConfigAsset(name, false)->Context();
    if (csv.empty())
        Log::Error(name, fromResources ? " is empty" : "is empty");
    return ParseSpawnItemConfigs(csv);
}

std::vector<SpawnItemConfig> EndlessTables::ParseSpawnItemConfigs(std::string_view csv) {
    std::vector<SpawnItemConfig> items;
    for (const std::string& line : Split(csv, '\n')) {
        const std::vector<std::string> fields = Split(line, ',');
        if (fields.size() < 2)
            continue;
        SpawnItemConfig item{.itemname = fields[0], .needrefresh = ParseInt(fields[1]).value_or(0)};
        for (const std::string& field : std::span(fields).subspan(2))
            if (!field.empty())
                item.tag.push_back(ParseInt(field).value_or(0));
        items.push_back(std::move(item));
    }
    return items;
}

std::map<int, MultiName> EndlessTables::ParseSpawnItemNames(std::string_view csv) {
    std::map<int, MultiName> names;
    const std::vector<std::string> lines = Split(csv, '\n');
    for (size_t line = 1; line < lines.size(); ++line) {
        const std::vector<std::string> fields = Split(lines[line], ',');
        if (fields.size() < fewestNameFields)
            continue;
        MultiName name;
        for (size_t column = 0; column < std::min(std::size(nameFields), fields.size() - 1); ++column)
            name.*nameFields[column] = Trim(fields[column + 1]);
        names.emplace(ParseInt(fields[0]).value_or(0), std::move(name));
    }
    return names;
}

const std::vector<SpawnItemConfig>* EndlessTables::GetSpawnItemCfgForMenuID(int menuID) const {
    return menuID == 0 ? &spawnItemCfg_infinite : nullptr;
}

const SpawnItemConfig* EndlessTables::GetSpawnItemCfgForSpriteName(int menuID, std::string_view spriteName) const {
    const std::vector<SpawnItemConfig>* items = GetSpawnItemCfgForMenuID(menuID);
    return items ? FindRow(*items, &SpawnItemConfig::itemname, spriteName) : nullptr;
}

std::string EndlessTables::GetSpriteName(int id, std::string_view language) const {
    const auto found = spawnItemNameDic.find(id);
    if (found == spawnItemNameDic.end())
        return {};
    std::string MultiName::* const field = FieldFor(language);
    const std::string name =
        field ? found->second.*field : I18n::I().GetTextOrNull(Concat("SpriteName_", id)).value_or("");
    return name.empty() ? found->second.en : name;
}

// Spares: nothing in the game calls these.
const SpriteRefreshConfig* EndlessTables::GetSpriteRefreshConfigForID(int menuID, int levelID) const {
    return FindRow(spriteRefreshConfigs,
                   [&](const auto& row) { return row.menuID == menuID && row.levelID == levelID; });
}

} // namespace vistrel
