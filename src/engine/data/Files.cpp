#include "engine/data/Files.h"

#include "engine/base/Log.h"

#include <algorithm>
#include <filesystem>

#include <fcntl.h>
#include <unistd.h>

namespace vistrel {
namespace {

namespace fs = std::filesystem;

class OpenFile {
public:
    OpenFile(const std::string& path, int flags) : descriptor(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    OpenFile(const OpenFile&) = delete;
    ~OpenFile() {
        if (descriptor >= 0)
            close(descriptor);
    }

    bool Read(std::string& bytes) const { return Transfer(read, bytes.data(), bytes.size()); }
    bool WriteAndFlush(std::string_view bytes) const {
        return Transfer(write, bytes.data(), bytes.size()) && fdatasync(descriptor) == 0;
    }

private:
    template <class Call, class Byte> bool Transfer(Call call, Byte* bytes, size_t count) const {
        for (size_t done = 0; done < count;) {
            const ssize_t step = call(descriptor, bytes + done, count - done);
            if (step > 0)
                done += step;
            else if (step == 0 || errno != EINTR)
                return false;
        }
        return descriptor >= 0;
    }

    int descriptor;
};

std::string BackupOf(const std::string& path) {
    return path + ".bak";
}

std::string AsideOf(const std::string& path) {
    return path + ".broken";
}

void SetAside(const std::string& path, std::string_view reason) {
    std::string aside = AsideOf(path);
    for (int number = 2; files::Exists(aside); ++number)
        aside = Concat(AsideOf(path), number);
    files::Move(path, aside);
    Log::Error(path, ": ", reason, "; set aside as ", fs::path(aside).filename().string());
}

std::optional<Json> ReadOrSetAside(const std::string& path, const std::function<bool(const Json&)>& isUsable) {
    if (!files::Exists(path))
        return std::nullopt;
    std::string reason = "cannot be read";
    if (const std::optional<std::string> text = files::Read(path)) {
        reason = "holds the wrong kind of data";
        std::optional<Json> json = Json::Parse(*text, &reason);
        if (json && (isUsable ? isUsable(*json) : json->IsObject() || json->IsArray()))
            return json;
    }
    SetAside(path, reason);
    return std::nullopt;
}

} // namespace

std::optional<std::string> files::Read(const std::string& path, size_t sizeLimit) {
    std::error_code error;
    const uintmax_t size = fs::file_size(path, error);
    if (error || size > sizeLimit)
        return std::nullopt;
    std::string bytes(size, '\0');
    if (!OpenFile(path, O_RDONLY).Read(bytes))
        return std::nullopt;
    return bytes;
}

bool files::Replace(const std::string& path, std::string_view bytes) {
    MakeFolder(fs::path(path).parent_path());
    const std::string aside = path + ".new";
    if (OpenFile(aside, O_WRONLY | O_CREAT | O_TRUNC).WriteAndFlush(bytes) && rename(aside.c_str(), path.c_str()) == 0)
        return true;
    Log::Error(path, ": cannot be written: ", std::generic_category().message(errno));
    unlink(aside.c_str());
    return false;
}

bool files::Exists(const std::string& path) {
    std::error_code error;
    return fs::exists(path, error);
}

bool files::IsFolder(const std::string& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}

bool files::MakeFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    return !error;
}

bool files::Move(const std::string& from, const std::string& to) {
    return rename(from.c_str(), to.c_str()) == 0;
}

void files::Remove(const std::string& path) {
    std::error_code error;
    fs::remove_all(path, error);
}

std::vector<std::string> files::List(const std::string& folder, bool recursive) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        if (!recursive)
            entry.disable_recursion_pending();
        if (std::error_code ignored; entry->is_regular_file(ignored))
            names.push_back(entry->path().lexically_relative(folder));
    }
    std::ranges::sort(names);
    return names;
}

bool files::IsPlainName(std::string_view name) {
    const auto isForbidden = [](unsigned char letter) { return letter < ' ' || letter == '/' || letter == '\\'; };
    return !name.empty() && name != "." && name.find("..") == name.npos && std::ranges::none_of(name, isForbidden);
}

std::optional<Json> saves::Read(const std::string& path, const std::function<bool(const Json&)>& isUsable) {
    // A save that is gone was deleted on purpose, unless a run ended between setting it aside and restoring it.
    if (!files::Exists(path) && !files::Exists(AsideOf(path)))
        return std::nullopt;
    if (std::optional<Json> json = ReadOrSetAside(path, isUsable))
        return json;
    std::optional<Json> backup = ReadOrSetAside(BackupOf(path), isUsable);
    if (backup)
        files::Move(BackupOf(path), path); // a copy would fail on the full disk that may have done the damage
    return backup;
}

bool saves::Write(const std::string& path, const Json& json) {
    const std::string text = json.Dump();
    if (files::Read(path) == text)
        return true;
    // A second name for the old file, not a move: there is no moment without a save.
    const std::string backup = BackupOf(path);
    unlink(backup.c_str());
    if (std::error_code error; link(path.c_str(), backup.c_str()) != 0)
        fs::copy_file(path, backup, error);
    return files::Replace(path, text);
}

void saves::Remove(const std::string& path) {
    files::Remove(BackupOf(path));
    files::Remove(path);
}

} // namespace vistrel
