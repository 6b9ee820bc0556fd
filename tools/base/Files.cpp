#include "base/Files.h"

#include "base/ContentError.h"

#include <algorithm>
#include <fstream>
#include <unistd.h>

namespace vistrel {

std::string ReadFile(const fs::path& file) {
    std::error_code error;
    const auto size = fs::file_size(file, error);
    if (error)
        throw ContentError(file, 0, "cannot be read: " + error.message());
    std::string bytes(size, '\0');
    if (!std::ifstream(file, std::ios::binary).read(bytes.data(), std::ssize(bytes)))
        throw ContentError(file, 0, "cannot be read");
    return bytes;
}

void ReplaceWith(const fs::path& file, const std::function<void(const fs::path& aside)>& make) {
    if (file.has_parent_path())
        fs::create_directories(file.parent_path());
    const fs::path aside = file.string() + "." + std::to_string(getpid()) + ".part";
    try {
        make(aside);
    } catch (...) {
        fs::remove(aside);
        throw;
    }
    fs::rename(aside, file);
}

void ReplaceFile(const fs::path& file, std::string_view bytes) {
    ReplaceWith(file, [&](const fs::path& aside) {
        if (!std::ofstream(aside, std::ios::binary).write(bytes.data(), std::ssize(bytes)).flush())
            throw ContentError(file, 0, "cannot be written");
    });
}

void ReplaceWithLink(const fs::path& file, const fs::path& target) {
    ReplaceWith(file, [&](const fs::path& aside) { fs::create_symlink(target, aside); });
}

std::vector<fs::path> ListFiles(const fs::path& folder) {
    std::vector<fs::path> files;
    if (!fs::is_directory(folder))
        return files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file() && !entry.path().filename().string().starts_with('.'))
            files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    return files;
}

std::vector<fs::path> ListByExtension(const fs::path& folder, const std::string& extension) {
    std::vector<fs::path> files = ListFiles(folder);
    std::erase_if(files, [&](const fs::path& file) { return file.extension() != extension; });
    return files;
}

} // namespace vistrel
