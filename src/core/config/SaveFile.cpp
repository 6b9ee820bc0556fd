#include "core/config/SaveFile.h"

#include "core/base/Debuger.h"
#include "core/base/PathUtilsEx.h"
#include "core/config/LevelMode.h"
#include "engine/data/Files.h"
#include "engine/data/Paths.h"
#include "engine/data/Preferences.h"
#include "engine/data/SaveStore.h"

namespace vistrel {
namespace {

struct PathClaim {
    std::string start;
    std::string titleKey;

    bool Covers(std::string_view path) const {
        return path.starts_with(start) && path.find('/', start.size()) == path.npos;
    }
};

struct Claims : Single<Claims> {
    std::vector<PathClaim> ofModes;
};

// The narrowest first.
std::vector<PathClaim> AllClaims() {
    const std::string saved = PathUtilsEx::SavedDir();
    const std::string map = PathUtilsEx::MapDir() + "/";
    std::vector<PathClaim> claims = Claims::I().ofModes;
    for (const LevelMode* mode : LevelModes::I().All()) {
        if (mode->titleKey.empty())
            continue;
        claims.push_back({Concat(saved, "WebLevelInfo_", mode->name), std::string(mode->titleKey)});
        if (!mode->sceneHead.empty())
            claims.push_back({Concat(map, mode->sceneHead), std::string(mode->titleKey)});
    }
    claims.insert(claims.end(), {{saved + "ChapterInfo_FindHide", "Mode1"},
                                 {saved + "FestivalInfo", "Festival_Title"},
                                 {saved + "RankInfos", "Battle_Name"},
                                 {saved + "WebMuseum_Pet2", "Pet_Title"},
                                 {saved + "WebMuseum", "ABTestUnlock_18"},
                                 {saved + "SaveDataMuseum", "ABTestUnlock_18"},
                                 {saved + "MuseumTask", "ABTestUnlock_18"},
                                 {saved + "Props", "Prop"},
                                 {Preferences::Path(), "Save_General"},
                                 {saved, ""},
                                 {saved + "/", ""},
                                 {map, ""}});
    return claims;
}

std::optional<PathClaim> ClaimOn(std::string_view path) {
    for (PathClaim& claim : AllClaims())
        if (claim.Covers(path))
            return std::move(claim);
    return std::nullopt;
}

// It is there for as long as a logout is under way.
std::string ErasingMark() {
    return Folders::I().data + "/saves.erasing";
}

void RemoveClaimedFiles() {
    SaveStore::I().Abandon();
    for (const auto& [start, title] : AllClaims()) {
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

void SaveFile::Claim(std::string pathStart, std::string titleKey) {
    Claims::I().ofModes.push_back({std::move(pathStart), std::move(titleKey)});
}

std::string SaveFile::TitleKeyOf(std::string_view path) {
    const std::optional<PathClaim> claim = ClaimOn(path);
    return claim ? claim->titleKey : "";
}

// There is no separator: the saves lie beside the folder "saved", and devices in use have them under these names.
std::string SaveFile::Path() const {
    return name.starts_with('/') ? name : PathUtilsEx::SavedDir() + name;
}

std::optional<Json> SaveFile::Read() {
    if (!std::exchange(hasBeenRead, true) && !ClaimOn(Path()))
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

void SaveFile::FinishErasing() {
    if (!files::Exists(ErasingMark()))
        return;
    RemoveClaimedFiles();
    Preferences::I().DeleteAll();
}

} // namespace vistrel
