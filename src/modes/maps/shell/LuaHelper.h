#pragma once

#include "core/base/DateTime.h"
#include "modes/maps/data/MapConfig.h"

namespace vistrel::maps {

// Odds and ends for tools. Layers are changed with Node::SetLayers.
struct LuaHelper {
    // A copy of a map's records, in a file of the data folder that is named after its id.
    static void SavedConfig(const MapConfig& config);
    // The levels of that copy, which is made if need be, with the id and the background of `config`.
    static MapConfig GetConfig(const MapConfig& config);

    // Spares: nothing in the game calls these.

    // The local date and time of that many seconds since 1970.
    static DateTime DateTimeWithTimestamp(int64_t seconds);
    // A desktop has no such level, which 0 stands for, and nothing that needs leave.
    static int GetAndroidApiLevel() { return 0; }
    static bool HasPermission(std::string_view) { return true; }
    static void RequestPermission(std::string_view) {}
};

} // namespace vistrel::maps
