#pragma once

#include "engine/base/Signal.h"
#include "engine/base/Single.h"

#include <map>

namespace vistrel {

// The shipped files under "Resources/", by path without extension, such as "Configs/PassLevelConfig". Sprites, fonts,
// sounds and templates are loaded through here by their own caches. What is missing is none, not an error.
class Resources : public Single<Resources> {
public:
    Resources();

    std::optional<std::string> FilePath(std::string_view path) const;
    std::optional<std::string> Read(std::string_view path) const;
    // For reading the rest on a worker: the first bytes, and a function that gives them all on any thread.
    struct Peeked {
        std::string head;
        std::function<std::string()> readAll;
    };
    std::optional<Peeked> Peek(std::string_view path, size_t headSize) const;
    // The sorted paths that begin so.
    std::vector<std::string> List(std::string_view prefix) const;

    // For tests: what Read and List give for a path. None hides a shipped file.
    void Override(std::string path, std::optional<std::string> bytes);

    // Looks at the folder afresh and has the caches forget what they hold.
    void Reload();
    Signal<> onReload;

private:
    std::map<std::string, std::string, std::less<>> filePaths;
    std::map<std::string, std::optional<std::string>, std::less<>> overrides;
};
extern template class Single<Resources>;

} // namespace vistrel
