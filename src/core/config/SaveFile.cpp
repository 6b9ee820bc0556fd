#include "core/config/SaveFile.h"

#include "core/base/Debuger.h"
#include "core/base/PathUtilsEx.h"
#include "engine/data/Files.h"
#include "engine/data/Paths.h"
#include "engine/data/Preferences.h"
#include "engine/data/SaveStore.h"

namespace vistrel {
namespace {

struct Claims : Single<Claims> {
    std::vector<std::string> ofModes;
};

std::vector<std::string> AllClaims() {
    std::vector<std::string> claims = Claims::I().ofModes;
    claims.insert(claims.end(), {PathUtilsEx::SavedDir(), PathUtilsEx::SavedDir() + "/", PathUtilsEx::MapDir() + "/",
                                 Preferences::Path()});
    return claims;
}

bool IsClaimed(const std::string& path) {
    return std::ranges::any_of(AllClaims(), [&](const std::string& start) {
        return path.starts_with(start) && path.find('/', start.size()) == path.npos;
    });
}

// It is there for as long as a logout is under way.
std::string ErasingMark() {
    return Folders::I().data + "/saves.erasing";
}

void RemoveClaimedFiles() {
    SaveStore::I().Abandon();
    for (const std::string& start : AllClaims()) {
        const std::string folder(paths::FolderOf(start));
        for (const std::string& name : files::List(folder))
            if (const std::string path = folder + name; path.starts_with(start))
                files::Remove(path);
        files::FlushFolder(folder);
    }
    files::Remove(ErasingMark());
}

} // namespace

SaveFile::SaveFile(std::string name, std::string recordName, Shape shape)
    : name(std::move(name)), recordName(std::move(recordName)), shape(shape) {}

void SaveFile::Claim(std::string pathStart) {
    Claims::I().ofModes.push_back(std::move(pathStart));
}

// There is no separator: the saves lie beside the folder "saved", and devices in use have them under these names.
std::string SaveFile::Path() const {
    return name.starts_with('/') ? name : PathUtilsEx::SavedDir() + name;
}

std::optional<Json> SaveFile::Read() {
    if (!std::exchange(hasBeenRead, true) && !IsClaimed(Path()))
        Log::Error(Path(), " has not been claimed, and would outlast a logout");
    return SaveStore::I().Read(Path(), [this](const Json& json) {
        if (shape == Shape::Progress)
            return json["infos"].IsArray();
        return shape == Shape::List ? json.IsArray() : json.IsObject();
    });
}

void SaveFile::Report(const ReadProblems& problems) const {
    if (!problems.lines.empty())
        Log::Warning(Path(), ": ", problems.lines.front(), " (1 of ", problems.lines.size(),
                     " values that are left out)");
}

void SaveFile::Write(Json json) const {
    if (hasBeenRead)
        SaveStore::I().Write(Path(), std::move(json));
    else
        Debuger::LogError(recordName, " was null");
}

void SaveFile::Erase() const {
    SaveStore::I().Erase(Path());
}

void SaveFile::EraseAll() {
    SaveStore::I().Close();
    files::WriteAndFlush(ErasingMark(), {});
    RemoveClaimedFiles();
}

bool SaveFile::AreAllErased() {
    return SaveStore::I().IsClosed();
}

void SaveFile::FinishErasing() {
    if (!files::Exists(ErasingMark()))
        return;
    RemoveClaimedFiles();
    Preferences::I().DeleteAll();
}

} // namespace vistrel
