#include "modes/maps/shell/LuaHelper.h"

#include "engine/base/Time.h"
#include "engine/data/Files.h"

namespace vistrel::maps {
namespace {

std::string CopyPath(const MapConfig& config) {
    if (!files::IsPlainName(config.ID))
        throw std::invalid_argument(Concat("\"", config.ID, "\" cannot be the id of a map"));
    return Concat(Folders::I().data, "/", config.ID);
}

} // namespace

void LuaHelper::SavedConfig(const MapConfig& config) {
    files::Replace(CopyPath(config), ToJsonText(config));
}

MapConfig LuaHelper::GetConfig(const MapConfig& config) {
    if (!files::Exists(CopyPath(config)))
        SavedConfig(config);
    const MapConfig copy = ParseRecord<MapConfig>(files::Read(CopyPath(config)).value_or("")).value_or(config);
    return {
        .ID = config.ID, .MapLevels = copy.MapLevels, .BGChildName = config.BGChildName, .BGResName = config.BGResName};
}

// Spares: nothing in the game calls these.
DateTime LuaHelper::DateTimeWithTimestamp(int64_t seconds) {
    const int64_t millis = seconds * 1000;
    return DateTime::FromMillis(millis).AddSeconds(Clock::I().UtcOffsetSeconds(millis));
}

} // namespace vistrel::maps
