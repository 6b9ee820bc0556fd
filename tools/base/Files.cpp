/*
 * Wraps the engine's file functions and turns their failures into exceptions. Files and links are
 * made under a temporary name and renamed, and listings come back as paths that include the
 * folder.
 */
#include "base/Files.h"

#include "base/ContentError.h"
#include "engine/data/Files.h"

#include <unistd.h>

namespace vistrel::tools {

std::string ReadFile(const fs::path& file) {
    if (std::optional<std::string> bytes = files::Read(file))
        return std::move(*bytes);
    throw ContentError(file, 0, "cannot be read");
}

void ReplaceWith(const fs::path& file, const std::function<void(const fs::path& aside)>& make) {
    if (file.has_parent_path())
        fs::create_directories(file.parent_path());
    // The temporary file lies in the same folder, because a rename cannot cross file systems. The
    // process id keeps builds that run side by side apart.
    const fs::path aside = file.string() + "." + std::to_string(getpid()) + ".part";
    try {
        make(aside);
    } catch (...) {
        // If make fails, the old file stays untouched and no partial one is left behind.
        fs::remove(aside);
        throw;
    }
    fs::rename(aside, file);
}

void ReplaceFile(const fs::path& file, std::string_view bytes) {
    if (!files::Replace(fs::absolute(file), bytes))
        throw ContentError(file, 0, "cannot be written");
}

void ReplaceWithLink(const fs::path& file, const fs::path& target) {
    // A symlink cannot be created over an existing name, but a rename replaces it.
    ReplaceWith(file, [&](const fs::path& aside) { fs::create_symlink(target, aside); });
}

std::vector<fs::path> ListFiles(const fs::path& folder) {
    std::vector<fs::path> paths;
    for (const fs::path name : files::List(folder, true))
        if (!name.filename().string().starts_with('.'))
            paths.push_back(folder / name);
    return paths;
}

std::vector<fs::path> ListByExtension(const fs::path& folder, const std::string& extension) {
    std::vector<fs::path> files = ListFiles(folder);
    // The extension includes its dot and must match in case: ".svg" does not list "A.SVG".
    std::erase_if(files, [&](const fs::path& file) { return file.extension() != extension; });
    return files;
}

} // namespace vistrel::tools
