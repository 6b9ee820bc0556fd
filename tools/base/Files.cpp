#include "base/Files.h"

#include "base/ContentError.h"

#include <algorithm>
#include <fstream>
#include <unistd.h>

namespace vistrel {
namespace {

fs::path PrepareAside(const fs::path& file) {
    if (file.has_parent_path())
        fs::create_directories(file.parent_path());
    return file.string() + "." + std::to_string(getpid()) + ".part";
}

} // namespace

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

void ReplaceFile(const fs::path& file, std::string_view bytes) {
    const fs::path aside = PrepareAside(file);
    if (!std::ofstream(aside, std::ios::binary).write(bytes.data(), std::ssize(bytes)).flush()) {
        fs::remove(aside);
        throw ContentError(file, 0, "cannot be written");
    }
    fs::rename(aside, file);
}

void ReplaceWithLink(const fs::path& file, const fs::path& target) {
    const fs::path aside = PrepareAside(file);
    fs::create_symlink(target, aside);
    fs::rename(aside, file);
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

} // namespace vistrel
