/*
 * Settles the game's folders once, under the host's paths or the engine's, and builds save file
 * names from them. SaveFolders makes the folders as it is constructed, so a path that is handed
 * out has had its folder requested before.
 */
#include "core/base/PathUtilsEx.h"

#include "engine/base/Strings.h"
#include "engine/data/Files.h"
#include "host/GameEntrance.h"
#include "host/PathUtils.h"

namespace vistrel {
namespace {

// A host that names no folder must not send the saves to the root of the disk.
std::string OwnFolder(const std::string& ofHost, const std::string& ofEngine) {
    return (ofHost.empty() ? ofEngine : ofHost) + "/VexelSaved";
}

struct SaveFolders : Single<SaveFolders> {
    SaveFolders() { Make(); }

    void Make() const {
        // Parents come first: map and saved lie inside filesDir.
        for (const std::string& folder : {filesDir, cacheDir, mapDir, savedDir})
            PathUtilsEx::CheckDir(folder);
    }

    // Members are initialised in the order of declaration, so filesDir must stay above the two
    // that are built from it.
    const std::string filesDir = OwnFolder(PathUtils::FilesDir(), Folders::I().data);
    const std::string cacheDir = OwnFolder(PathUtils::CacheDir(), Folders::I().cache);
    const std::string mapDir = filesDir + "/map";
    const std::string savedDir = filesDir + "/saved";
};

} // namespace

// The first call constructs SaveFolders, which makes the folders already; later calls go through
// them again.
void PathUtilsEx::InitDir() {
    SaveFolders::I().Make();
}

// SaveFolders calls this from its constructor, so it must not ask for SaveFolders::I() itself.
void PathUtilsEx::CheckDir(const std::string& path) {
    files::MakeFolder(path);
}

std::string PathUtilsEx::MapDir() {
    return SaveFolders::I().mapDir;
}

std::string PathUtilsEx::SavedDir() {
    return SaveFolders::I().savedDir;
}

// Spares: nothing in the game calls these.
std::string PathUtilsEx::FilesDir() {
    return SaveFolders::I().filesDir;
}

std::string PathUtilsEx::CacheDir() {
    return SaveFolders::I().cacheDir;
}

// Map 7 with archive 2 gives saved_7_2 in the saved folder, beside saved_7 for the map alone.
std::string PathUtilsEx::SavedFile(int64_t map, int64_t archive) {
    return Concat(MapFile(map), "_", archive);
}

std::string PathUtilsEx::SavedFile(const GameInfo& info) {
    return SavedFile(info.Map, info.Archive);
}

std::string PathUtilsEx::MapFile(int64_t map) {
    return Concat(SavedDir(), "/saved_", map);
}

std::string PathUtilsEx::MapFile(const GameInfo& info) {
    return MapFile(info.Map);
}

} // namespace vistrel
