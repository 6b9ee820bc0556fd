/*
 * Reads, writes and lists files through the system's calls, and reports failures as error codes,
 * empty results or false. OpenFile owns a descriptor for the length of one call, and its Transfer
 * moves the bytes for both reading and writing. Replace builds on WriteAndFlush and Move: the new
 * content must be complete and flushed before the rename puts it in place. FolderLock, in
 * contrast, holds its descriptor, and with it the lock, for its whole life.
 */
#include "engine/data/Files.h"

#include "engine/base/Log.h"

#include <algorithm>
#include <filesystem>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace vistrel {

template class Single<Folders>;
namespace {

namespace fs = std::filesystem;

// Call this right after the failure, since a later system call may overwrite errno.
std::error_code LastError() {
    return {errno, std::generic_category()};
}

class OpenFile {
public:
    OpenFile(const std::string& path, int flags) : descriptor(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    OpenFile(const OpenFile&) = delete;
    ~OpenFile() {
        if (descriptor >= 0)
            close(descriptor);
    }

    template <class Call, class Byte> std::error_code Transfer(Call call, Byte* bytes, size_t count) const {
        // The system may move fewer bytes than asked for, so the rest is asked for again. A signal
        // that interrupts the call is no failure. Zero bytes are one, as when a file has shrunk
        // since its size was taken.
        for (size_t done = 0; done < count;) {
            const ssize_t step = call(descriptor, bytes + done, count - done);
            if (step > 0)
                done += step;
            else if (step == 0)
                return std::make_error_code(std::errc::io_error);
            else if (errno != EINTR)
                return LastError();
        }
        return {};
    }

    const int descriptor;
};

} // namespace

std::error_code files::ReadInto(const std::string& path, std::string& bytes, size_t sizeLimit) {
    // Without O_NONBLOCK, opening a named pipe would wait for a writer; this way the open returns
    // and the check for a regular file refuses the pipe.
    const OpenFile file(path, O_RDONLY | O_NONBLOCK);
    struct stat status;
    if (file.descriptor < 0 || fstat(file.descriptor, &status) != 0)
        return LastError();
    if (!S_ISREG(status.st_mode))
        return std::make_error_code(S_ISDIR(status.st_mode) ? std::errc::is_a_directory : std::errc::not_supported);
    // Checked before the resize, so that a huge file costs no memory.
    if (static_cast<size_t>(status.st_size) > sizeLimit)
        return std::make_error_code(std::errc::file_too_large);
    bytes.resize(status.st_size);
    return file.Transfer(read, bytes.data(), bytes.size());
}

std::optional<std::string> files::Read(const std::string& path, size_t sizeLimit) {
    std::string bytes;
    return ReadInto(path, bytes, sizeLimit) ? std::nullopt : std::optional(std::move(bytes));
}

std::error_code files::WriteAndFlush(const std::string& path, std::string_view bytes) {
    std::error_code error;
    fs::create_directories(fs::path(path).parent_path(), error);
    const OpenFile file(path, O_WRONLY | O_CREAT | O_TRUNC);
    // If the folder could not be made, opening merely says that the path does not exist; the
    // earlier error tells the actual reason.
    if (file.descriptor < 0)
        return error && errno == ENOENT ? error : LastError();
    error = file.Transfer(write, bytes.data(), bytes.size());
    if (!error && fdatasync(file.descriptor) != 0)
        error = LastError();
    if (error)
        unlink(path.c_str());
    return error;
}

void files::FlushFolder(const std::string& path) {
    if (const OpenFile folder(path, O_RDONLY | O_DIRECTORY); folder.descriptor >= 0)
        fsync(folder.descriptor);
}

bool files::Replace(const std::string& path, std::string_view bytes) {
    // Beside the target and so in the same folder, because rename does not work across file
    // systems.
    const std::string aside = path + ".new";
    std::error_code error = WriteAndFlush(aside, bytes);
    if (!error && !Move(aside, path)) {
        // Taken before unlink, which may change errno.
        error = LastError();
        unlink(aside.c_str());
    }
    if (error)
        Log::Error(path, ": cannot be written: ", error.message());
    return !error;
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
        // One iterator serves both cases: without this call the next increment would go down into
        // the folder.
        if (!recursive)
            entry.disable_recursion_pending();
        if (std::error_code ignored; entry->is_regular_file(ignored))
            names.push_back(entry->path().lexically_relative(folder));
    }
    // The system gives the entries in no fixed order.
    std::ranges::sort(names);
    return names;
}

bool files::IsPlainName(std::string_view name) {
    // Taken as unsigned, since the bytes of UTF-8 letters above ASCII would be negative in a
    // signed char and count as control characters.
    const auto isForbidden = [](unsigned char letter) { return letter < ' ' || letter == '/' || letter == '\\'; };
    return !name.empty() && name != "." && name.find("..") == name.npos && std::ranges::none_of(name, isForbidden);
}

// The folder itself is locked, which leaves no file behind and works on a disk that is full or read-only.
FolderLock::FolderLock(const std::string& folder) : descriptor(open(folder.c_str(), O_RDONLY | O_CLOEXEC)) {
    if (descriptor >= 0 && flock(descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        // The destructor does not run for an object whose constructor throws, so the descriptor is
        // closed by hand.
        close(descriptor);
        throw std::runtime_error(Concat("The game is already running with the saves in ", folder, "."));
    }
}

FolderLock::~FolderLock() {
    if (descriptor >= 0)
        close(descriptor);
}

} // namespace vistrel
