// The linker sends the game's calls here (--wrap), and "__real_" names the system's.

#include "support/FaultyDisk.h"

#include <cstdarg>
#include <filesystem>

#include <fcntl.h>

namespace vistrel {
namespace {

using Call = FaultyDisk::Call;

// Faults reach just the thread that made the disk; on other threads this is null and calls go
// straight to the system.
thread_local const FaultyDisk* current = nullptr;

// The fault's answer is an error number, with 0 letting the call through. It stays in errno, where
// the caller looks after the wrapper's -1. The folder is compared as plain text, so a relative
// path does not match an absolute folder.
bool Fails(Call call, const char* path) {
    if (!current || !std::string_view(path).starts_with(current->folder))
        return false;
    const FaultyDisk* disk = std::exchange(current, nullptr); // the fault may use the disk itself
    errno = disk->fault(call, path);
    current = disk;
    return errno != 0;
}

bool Fails(Call call, int descriptor) {
    // A descriptor has no path of its own, so the link in /proc supplies it. If that cannot be
    // read, the path is empty and matches no folder that has a name.
    std::error_code ignored;
    return current &&
           Fails(call, std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(descriptor), ignored).c_str());
}

} // namespace

FaultyDisk::FaultyDisk(std::string folder, Fault fault) : folder(std::move(folder)), fault(std::move(fault)) {
    // One disk at a time for each thread: a second would take the first one's place, and its end
    // would leave none.
    current = this;
}

FaultyDisk::~FaultyDisk() {
    current = nullptr;
}

extern "C" {

int __real_open(const char* path, int flags, ...);
ssize_t __real_read(int descriptor, void* bytes, size_t count);
ssize_t __real_write(int descriptor, const void* bytes, size_t count);
int __real_fdatasync(int descriptor);
int __real_rename(const char* from, const char* to);
int __real_link(const char* from, const char* to);
int __real_unlink(const char* path);

int __wrap_open(const char* path, int flags, ...) {
    va_list more;
    va_start(more, flags);
    // The mode is passed only along with O_CREAT; fetching an argument that is not there would be
    // undefined.
    const mode_t mode = flags & O_CREAT ? va_arg(more, mode_t) : 0;
    va_end(more);
    const Call call = (flags & O_ACCMODE) == O_RDONLY ? Call::OpenToRead : Call::OpenToWrite;
    return Fails(call, path) ? -1 : __real_open(path, flags, mode);
}

ssize_t __wrap_read(int descriptor, void* bytes, size_t count) {
    return Fails(Call::Read, descriptor) ? -1 : __real_read(descriptor, bytes, count);
}

ssize_t __wrap_write(int descriptor, const void* bytes, size_t count) {
    return Fails(Call::Write, descriptor) ? -1 : __real_write(descriptor, bytes, count);
}

int __wrap_fdatasync(int descriptor) {
    return Fails(Call::Flush, descriptor) ? -1 : __real_fdatasync(descriptor);
}

int __wrap_rename(const char* from, const char* to) {
    // The old path alone decides; a move into the folder from outside is not caught.
    return Fails(Call::Rename, from) ? -1 : __real_rename(from, to);
}

int __wrap_link(const char* from, const char* to) {
    return Fails(Call::Link, from) ? -1 : __real_link(from, to);
}

int __wrap_unlink(const char* path) {
    return Fails(Call::Unlink, path) ? -1 : __real_unlink(path);
}

} // extern "C"

} // namespace vistrel
