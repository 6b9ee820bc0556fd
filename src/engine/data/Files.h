#pragma once

#include "engine/base/Single.h"
#include "engine/data/Json.h"

#include <functional>

namespace vistrel {

// Where things are, without a closing slash.
struct Folders : Single<Folders> {
    std::string program; // the executable, and the host library beside it
    std::string content; // what is shipped; read only
    std::string data;    // the player's
    std::string cache;
};

// Whole files as strings of bytes. Nothing here throws; any thread may call.
namespace files {

constexpr size_t defaultSizeLimit = 256 << 20;

// None when the file is missing, unreadable or over the limit.
std::optional<std::string> Read(const std::string& path, size_t sizeLimit = defaultSizeLimit);
// Writes aside, flushes and renames, so that a reader finds the old file or the new one, whenever the process dies.
// Makes the folder. False, and logged, when it fails.
bool Replace(const std::string& path, std::string_view bytes);

bool Exists(const std::string& path);
bool IsFolder(const std::string& path);
bool MakeFolder(const std::string& path);
// Replaces the target.
bool Move(const std::string& from, const std::string& to);
// A folder goes with all that is in it.
void Remove(const std::string& path);
// The sorted paths of the files in a folder, relative to it.
std::vector<std::string> List(const std::string& folder, bool recursive = false);

// Whether a name from outside stays inside the folder that it is appended to: not empty, no separator, no "..".
bool IsPlainName(std::string_view name);

} // namespace files

// The player's files: JSON, with the version before as a backup beside each.
namespace saves {

// An unreadable save is set aside for good and its backup is tried. None when there is nothing to go on with.
// `isUsable` may refuse JSON of the wrong shape; by default any object or array will do.
std::optional<Json> Read(const std::string& path, const std::function<bool(const Json&)>& isUsable = {});
// Leaves the file alone when it already holds this.
bool Write(const std::string& path, const Json& json);
// With its backup.
void Remove(const std::string& path);

} // namespace saves

} // namespace vistrel
