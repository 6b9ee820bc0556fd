#pragma once

#include <cstdint>
#include <string>

namespace vistrel {

struct GameInfo;

// The game's own folders inside those of the host, without a closing slash. They are made on first use.
class PathUtilsEx {
public:
    static void Loader() { InitDir(); }
    static void InitDir();
    static void CheckDir(const std::string& path);

    static std::string MapDir();
    static std::string SavedDir();

    // Spares: nothing in the game calls these.
    static std::string FilesDir();
    static std::string CacheDir();
    static std::string SavedFile(int64_t map, int64_t archive);
    static std::string SavedFile(const GameInfo& info);
    static std::string MapFile(int64_t map);
    static std::string MapFile(const GameInfo& info);
};

} // namespace vistrel
