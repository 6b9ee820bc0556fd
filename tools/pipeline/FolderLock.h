#pragma once

#include "base/Files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace vistrel::tools {

// Creates a folder, and makes the builders that work in it take turns.
class FolderLock {
public:
    explicit FolderLock(const fs::path& folder) {
        fs::create_directories(folder);
        descriptor = open(folder.c_str(), O_RDONLY | O_CLOEXEC);
        flock(descriptor, LOCK_EX);
    }
    FolderLock(const FolderLock&) = delete;
    ~FolderLock() { close(descriptor); }

private:
    int descriptor;
};

} // namespace vistrel::tools
