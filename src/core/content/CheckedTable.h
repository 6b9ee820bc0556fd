#pragma once

#include "engine/data/Files.h"
#include "engine/data/Record.h"
#include "engine/draw/Sprite.h"
#include "engine/io/Resources.h"
#include "host/text/I18n.h"

#include <functional>
#include <set>

namespace vistrel {

// One table under check, which signs the complaints about it.
template <class Content> class CheckedTable {
public:
    CheckedTable(std::string path, std::vector<std::string>& problems) : path(std::move(path)), problems(problems) {
        std::string error = "is missing";
        const std::optional<std::string> text = Resources::I().Read(this->path);
        const std::optional<Json> json = text ? Json::Parse(*text, &error) : std::nullopt;
        if (!Require(json.has_value(), error))
            return;
        ReadProblems misfits;
        FromJson(*json, rows, &misfits);
        for (const std::string& line : misfits.lines)
            Require(false, line);
        Require(!json->Items().empty() || !json->Entries().empty(), "is empty");
    }

    template <class... T> bool Require(bool holds, const T&... complaint) const {
        if (!holds)
            problems.push_back(Concat(path, ": ", complaint...));
        return holds;
    }

    template <class Rows, class Key> void RequireUnique(const Rows& list, std::string_view what, Key key) const {
        std::set<std::string> seen;
        for (const auto& row : list) {
            const std::string value = Concat(std::invoke(key, row));
            Require(seen.insert(value).second, what, ' ', value, " is not unique");
        }
    }

    void RequireText(std::string_view key) const {
        Require(I18n::I().GetTextOrNull(key).has_value(), "there is no text \"", key, '"');
    }

    void RequirePicture(const SpritePtr& found, std::string_view name) const {
        Require(found != nullptr, "there is no picture \"", name, '"');
    }

    // A file of its own is not decoded for this.
    void RequirePicture(const std::string& resource) const {
        if (!Resources::I().FilePath(resource))
            RequirePicture(Sprite::Load(resource), resource);
    }

    void RequireSkeleton(const std::string& resource) const {
        Require(Resources::I().FilePath(resource + "_ske").has_value(), "there is no skeleton \"", resource, '"');
    }

    Content rows;

private:
    std::string path;
    std::vector<std::string>& problems;
};

// A file that is shipped at that path, or else served from that folder of the cloud; empty when it is neither.
inline std::string LocateContent(const std::string& shippedPath, std::string_view cloudFolder, std::string_view name) {
    for (const std::string& path : {shippedPath, Concat(Folders::I().content, "/cloud/", cloudFolder, '/', name)})
        if (files::Exists(path))
            return path;
    return {};
}

// The checks that the rooms add to `--check-content`. Each appends a line for every mistake that it finds.
struct ContentChecks : Single<ContentChecks> {
    using Check = void (*)(std::vector<std::string>& problems);

    void Add(Check check) { checks.push_back(check); }

    std::vector<Check> checks;
};

} // namespace vistrel
