#pragma once

#include "engine/base/Single.h"

#include <functional>
#include <optional>
#include <string>
#include <system_error>
#include <vector>

namespace vistrel {

// Where things are, without a closing slash.
struct Folders : Single<Folders> {
    std::string program; // the executable, and the host library beside it
    std::string content; // what is shipped; read only
    std::string data;    // the player's
    std::string cache;
};
extern template class Single<Folders>;

// Whole files as strings of bytes. Nothing here throws; any thread may call.
namespace files {

constexpr size_t defaultSizeLimit = 256 << 20;

// None when the file is missing, unreadable or over the limit.
std::optional<std::string> Read(const std::string& path, size_t sizeLimit = defaultSizeLimit);
// The same, for those who need the reason.
std::error_code ReadInto(const std::string& path, std::string& bytes, size_t sizeLimit = defaultSizeLimit);
// Writes aside, flushes and renames, so that a reader finds the old file or the new one, whenever the process dies.
// Makes the folder. False, and logged, when it fails.
bool Replace(const std::string& path, std::string_view bytes);
// Writes in place, and makes the folder. A file that could not be finished is removed.
std::error_code WriteAndFlush(const std::string& path, std::string_view bytes);
// So that the names in it outlast a loss of power.
void FlushFolder(const std::string& path);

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

// Keeps every other game off a folder for as long as it lives. The system lets go of it when the process dies.
class FolderLock {
public:
    // Throws, with a line for the player, when another game has it.
    explicit FolderLock(const std::string& folder);
    FolderLock(const FolderLock&) = delete;
    ~FolderLock();

private:
    int descriptor;
};

} // namespace vistrel
