/*
 * Maps a path without extension to a shipped file, and lets overrides stand before the files when
 * contents are asked for. Reload fills the map from the folder and then emits onReload. Read, Peek
 * and List give an override precedence, whereas FilePath looks at the files alone. Overrides
 * outlast a Reload, since it clears just the file map.
 */
#include "engine/io/Resources.h"

#include "engine/data/Files.h"
#include "engine/data/Paths.h"

#include <fstream>
#include <set>

namespace vistrel {

template class Single<Resources>;

Resources::Resources() {
    Reload();
}

void Resources::Reload() {
    const std::string folder = Folders::I().content + "/Resources";
    filePaths.clear();
    // emplace keeps what is already there, so of two files that differ in extension alone the one
    // listed first is found.
    for (const std::string& name : files::List(folder, true))
        filePaths.emplace(paths::WithoutExtension(name), folder + "/" + name);
    onReload.Emit();
}

std::optional<std::string> Resources::FilePath(std::string_view path) const {
    const auto found = filePaths.find(path);
    return found == filePaths.end() ? std::nullopt : std::optional(found->second);
}

std::optional<std::string> Resources::Read(std::string_view path) const {
    if (const auto found = overrides.find(path); found != overrides.end())
        return found->second;
    const std::optional<std::string> file = FilePath(path);
    return file ? files::Read(*file) : std::nullopt;
}

std::optional<Resources::Peeked> Resources::Peek(std::string_view path, size_t headSize) const {
    if (overrides.contains(path)) {
        const std::optional<std::string> bytes = Read(path);
        return bytes ? std::optional(Peeked{bytes->substr(0, headSize), [bytes] { return *bytes; }}) : std::nullopt;
    }
    const std::optional<std::string> file = FilePath(path);
    std::ifstream stream(file.value_or(""), std::ios::binary);
    if (!stream)
        return std::nullopt;
    std::string head(headSize, 0);
    // A file shorter than headSize gives a shorter head: asked for 64 bytes, one of 10 gives 10.
    head.resize(stream.read(head.data(), headSize).gcount());
    return Peeked{std::move(head), [file] { return files::Read(*file).value_or(""); }};
}

std::vector<std::string> Resources::List(std::string_view prefix) const {
    std::set<std::string> paths;
    // A shipped path with an override is left to the second loop, which drops it when the override
    // is none.
    for (const auto& [path, file] : filePaths)
        if (path.starts_with(prefix) && !overrides.contains(path))
            paths.insert(path);
    for (const auto& [path, bytes] : overrides)
        if (path.starts_with(prefix) && bytes)
            paths.insert(path);
    return {paths.begin(), paths.end()};
}

void Resources::Override(std::string path, std::optional<std::string> bytes) {
    overrides[std::move(path)] = std::move(bytes);
}

} // namespace vistrel
