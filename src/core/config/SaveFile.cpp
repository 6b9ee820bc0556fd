#include "core/config/SaveFile.h"

#include "core/base/Debuger.h"
#include "core/base/PathUtilsEx.h"
#include "engine/data/Files.h"

namespace vistrel {
namespace {

struct Logout : Single<Logout> {
    bool hasHappened = false;
};

void RemoveFiles(const std::string& folder, std::string_view prefix) {
    for (const std::string& name : files::List(folder))
        if (name.starts_with(prefix))
            files::Remove(Concat(folder, '/', name));
}

} // namespace

SaveFile::SaveFile(std::string name, std::string recordName, Shape shape)
    : name(std::move(name)), recordName(std::move(recordName)), shape(shape) {}

// There is no separator: the saves lie beside the folder "saved", and devices in use have them under these names.
std::string SaveFile::Path() const {
    return PathUtilsEx::SavedDir() + name;
}

std::optional<Json> SaveFile::Read() {
    hasBeenRead = true;
    return saves::Read(Path(), [this](const Json& json) {
        if (shape == Shape::Progress)
            return json["infos"].IsArray();
        return shape == Shape::List ? json.IsArray() : json.IsObject();
    });
}

void SaveFile::Write(const Json& json) const {
    if (!hasBeenRead)
        Debuger::LogError(recordName, " was null");
    else if (!AreAllErased())
        saves::Write(Path(), json);
}

void SaveFile::EraseAll() {
    Logout::I().hasHappened = true;
    const std::string stem = PathUtilsEx::SavedDir();
    const size_t slash = stem.rfind('/');
    RemoveFiles(stem.substr(0, slash), stem.substr(slash + 1));
    RemoveFiles(PathUtilsEx::MapDir(), "");
}

bool SaveFile::AreAllErased() {
    return Logout::I().hasHappened;
}

} // namespace vistrel
