#include "engine/data/SaveJournal.h"

#include "engine/base/Log.h"
#include "engine/data/Files.h"

#include <filesystem>
#include <set>

#include <unistd.h>

namespace vistrel::saves {
namespace {

namespace fs = std::filesystem;

constexpr int readAttempts = 3;

std::string BackupOf(const std::string& path) {
    return path + ".bak";
}

// The next content of a save; empty when it is to be erased.
std::string StagedOf(const std::string& path) {
    return path + ".new";
}

std::error_code ErrorOf(int result) {
    return result == 0 ? std::error_code() : std::error_code(errno, std::generic_category());
}

bool IsMissing(std::error_code error) {
    return error == std::errc::no_such_file_or_directory || error == std::errc::not_a_directory;
}

std::error_code ReadPatiently(const std::string& path, std::string& bytes) {
    std::error_code error;
    for (int attempt = 0; attempt < readAttempts; ++attempt)
        if (error = files::ReadInto(path, bytes); !error || IsMissing(error))
            break;
    return error;
}

// Returns why the file is still in its place, or nothing.
std::string SetAside(const std::string& path, std::string_view reason) {
    std::string aside = path + ".broken";
    for (int number = 2; files::Exists(aside); ++number)
        aside = Concat(path, ".broken", number);
    if (const std::error_code error = ErrorOf(rename(path.c_str(), aside.c_str())))
        return Concat(reason, ", and cannot be set aside: ", error.message());
    Log::Error(path, ": ", reason, "; set aside as ", fs::path(aside).filename().string());
    return {};
}

Reading ReadOne(const std::string& path, const ShapeTest& isUsable) {
    std::string text;
    if (const std::error_code error = ReadPatiently(path, text))
        return {.problem = IsMissing(error) ? "" : error.message()};
    std::string reason = "holds the wrong kind of data";
    std::optional<Json> json = Json::Parse(text, &reason);
    if (json && (isUsable ? isUsable(*json) : json->IsObject() || json->IsArray()))
        return {.json = std::move(json)};
    return {.problem = SetAside(path, reason)};
}

// Of this one file, whatever state the disk is in.
bool IsRefusal(std::error_code error) {
    return error == std::errc::is_a_directory || error == std::errc::not_a_directory ||
           error == std::errc::permission_denied || error == std::errc::operation_not_permitted;
}

struct Failure : std::runtime_error {
    Failure(const std::string& path, std::error_code error)
        : runtime_error(Concat(path, ": cannot be written: ", error.message())), error(error) {}

    std::error_code error;
};

void Require(const std::string& path, std::error_code error) {
    if (error)
        throw Failure(path, error);
}

// One file that is refused does not keep the others off the disk. Any other failure does.
class Refusals {
public:
    template <class Step> bool Pass(const std::string& path, const Step& step) {
        try {
            step();
            return true;
        } catch (const Failure& failure) {
            if (!IsRefusal(failure.error))
                throw;
            reasons[path] = failure.what();
            return false;
        }
    }

    std::map<std::string, std::string> reasons;
};

// For the names that only the game uses: whatever else stands there makes room.
void WriteAside(const std::string& path, std::string_view bytes) {
    std::error_code error = files::WriteAndFlush(path, bytes);
    if (error == std::errc::is_a_directory && SetAside(path, error.message()).empty())
        error = files::WriteAndFlush(path, bytes);
    Require(path, error);
}

void Unlink(const std::string& path) {
    if (const std::error_code error = ErrorOf(unlink(path.c_str())); !IsMissing(error))
        Require(path, error);
}

void FlushFoldersOf(const std::vector<std::string>& paths) {
    std::set<std::string> folders;
    for (const std::string& path : paths)
        folders.insert(fs::path(path).parent_path());
    for (const std::string& folder : folders)
        files::FlushFolder(folder);
}

// A second name for the old file, not a move: there is no moment without a save.
void KeepBackup(const std::string& path) {
    if (!files::Exists(path) || files::IsFolder(path))
        return;
    const std::string backup = BackupOf(path);
    unlink(backup.c_str());
    if (std::error_code ignored; link(path.c_str(), backup.c_str()) != 0)
        fs::copy_file(path, backup, ignored);
}

// Does nothing when it has been done before.
void PutInPlace(const std::string& path) {
    const std::string staged = StagedOf(path);
    std::error_code error;
    const uintmax_t size = fs::file_size(staged, error);
    if (IsMissing(error))
        return;
    Require(path, error);
    if (size > 0) {
        KeepBackup(path);
        return Require(path, ErrorOf(rename(staged.c_str(), path.c_str())));
    }
    // The backup goes first, or it would come back as the save.
    for (const std::string& file : {BackupOf(path), path, staged})
        Unlink(file);
}

// A journal has a line for each path, relative to its own folder, so that the whole can be copied elsewhere.
void WriteJournal(const std::string& journal, const std::vector<std::string>& paths) {
    std::string text;
    for (const std::string& path : paths)
        text += fs::path(path).lexically_proximate(fs::path(journal).parent_path()).string() + '\n';
    WriteAside(StagedOf(journal), text);
    FlushFoldersOf(paths);
    Require(journal, ErrorOf(rename(StagedOf(journal).c_str(), journal.c_str())));
    FlushFoldersOf({journal});
}

std::vector<std::string> PathsIn(const std::string& journal, const std::string& text) {
    std::vector<std::string> paths;
    for (const std::string& line : Split(text, '\n'))
        if (!line.empty())
            paths.push_back((fs::path(journal).parent_path() / line).lexically_normal());
    return paths;
}

void Finish(const std::string& journal, Refusals& refusals) {
    std::string text;
    const std::error_code error = ReadPatiently(journal, text);
    if (IsMissing(error) || (IsRefusal(error) && SetAside(journal, error.message()).empty()))
        return;
    Require(journal, error);
    const std::vector<std::string> paths = PathsIn(journal, text);
    for (const std::string& path : paths)
        refusals.Pass(path, [&] { PutInPlace(path); });
    FlushFoldersOf(paths);
    Unlink(journal);
    FlushFoldersOf({journal});
}

// Returns the paths that change.
std::vector<std::string> Stage(const Changes& changes, Refusals& refusals) {
    std::vector<std::string> paths;
    for (const auto& [path, json] : changes) {
        const std::string text = json ? json->Dump() : "";
        if (json && files::Read(path) == text)
            continue;
        if (refusals.Pass(path, [&] { WriteAside(StagedOf(path), text); }))
            paths.push_back(path);
    }
    return paths;
}

} // namespace

Reading Read(const std::string& path, const ShapeTest& isUsable) {
    Reading save = ReadOne(path, isUsable);
    if (save.json)
        return save;
    Reading backup = ReadOne(BackupOf(path), isUsable);
    if (!save.problem.empty())
        backup.problem = save.problem;
    else if (backup.json)
        files::Move(BackupOf(path), path); // a copy would fail on the full disk that may have done the damage
    return backup;
}

Writing Write(const Changes& changes, const std::string& journal) {
    try {
        Refusals ofBefore; // what is refused for good is among the changes again
        Finish(journal, ofBefore);
        Refusals refusals;
        std::vector<std::string> paths = Stage(changes, refusals);
        if (paths.size() == 1) {
            refusals.Pass(paths.front(), [&] { PutInPlace(paths.front()); });
        } else if (!paths.empty()) {
            WriteJournal(journal, paths);
            Finish(journal, refusals);
        }
        // What is refused lies written aside, where the next start finds it if the journal names it.
        std::erase_if(paths, [&](const std::string& path) { return !refusals.reasons.contains(path); });
        if (!paths.empty() && !journal.empty())
            WriteJournal(journal, paths);
        return {.refused = std::move(refusals.reasons)};
    } catch (const Failure& failure) {
        return {.failure = failure.what()};
    }
}

Changes Unfinished(const std::string& journal) {
    Changes changes;
    std::string text;
    if (ReadPatiently(journal, text))
        return changes;
    for (const std::string& path : PathsIn(journal, text)) {
        if (ReadPatiently(StagedOf(path), text))
            continue;
        if (text.empty())
            changes[path] = nullptr;
        else if (std::optional<Json> json = Json::Parse(text))
            changes[path] = std::make_shared<Json>(std::move(*json));
    }
    return changes;
}

} // namespace vistrel::saves
