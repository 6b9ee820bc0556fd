#include "picture/Kit.h"

#include "base/ContentError.h"
#include "base/Strings.h"
#include "picture/Staging.h"

#include <algorithm>
#include <mutex>
#include <set>
#include <utility>

namespace vistrel::tools {
namespace {

constexpr std::string_view AroundReference = " \t\r\n\"'()";
constexpr std::string_view Ending = "ending";

// A parsed file that pieces are taken from.
struct Library {
    fs::path file;
    XmlNode root;
    std::map<std::string, const XmlNode*> pieces;
    std::vector<const XmlNode*> styles;

    explicit Library(fs::path source) : file(std::move(source)), root(ReadXml(file)) { Index(root); }

    // Without an id that is the whole drawing.
    const XmlNode* Find(const std::string& id) const {
        if (id.empty() || (id == Ending && IsScene()))
            return &root;
        const auto piece = pieces.find(id);
        return piece == pieces.end() ? nullptr : piece->second;
    }

    bool IsScene() const { return fs::exists(SceneScriptOf(file)); }

    void Index(const XmlNode& node) {
        if (node.Has("id"))
            pieces.emplace(node.Get("id"), &node);
        if (node.name == "style")
            styles.push_back(&node);
        for (const XmlNode& child : node.children)
            Index(child);
    }
};

// A kit file is read once for all the pictures of a run.
const Library& LoadLibrary(const fs::path& file) {
    static std::mutex mutex;
    static std::map<fs::path, Library> libraries;
    const std::scoped_lock lock(mutex);
    return libraries.try_emplace(file, file).first->second;
}

fs::path Beside(const fs::path& file, std::string_view relative) {
    return (file.parent_path() / relative).lexically_normal();
}

// Puts a prefix before each class that the selectors of a style sheet name.
std::string PrefixSelectors(const std::string& sheet, const std::string& prefix) {
    std::string result;
    int depth = 0;
    for (const char letter : sheet) {
        depth += (letter == '{') - (letter == '}');
        result += letter;
        if (letter == '.' && depth == 0)
            result += prefix;
    }
    return result;
}

void Remove(const std::set<std::string>& ids, XmlNode& from) {
    from.children.remove_if([&](const XmlNode& child) { return ids.contains(child.Get("id")); });
    for (XmlNode& child : from.children)
        Remove(ids, child);
}

class Inliner {
public:
    explicit Inliner(const fs::path& file) : own(file.lexically_normal()) {}

    XmlNode Run() && {
        if (own.root.name != "svg")
            throw ContentError(own.file, own.root.line, "the root element must be <svg>");
        Localise(own.root, own);
        if (!definitions.children.empty())
            own.root.children.push_front(std::move(definitions));
        return std::move(own.root);
    }

private:
    std::string Prefix(const Library& library) {
        if (&library == &own)
            return "";
        // A style sheet cannot name a class that begins with a digit, as a level's file does.
        const auto [entry, isNew] = prefixes.try_emplace(&library, "_" + library.file.stem().string() + "--");
        if (isNew) {
            while (!takenPrefixes.insert(entry->second).second)
                entry->second += '-';
            for (const XmlNode* style : library.styles)
                Copy(*style, library);
        }
        return entry->second;
    }

    XmlNode& Copy(const XmlNode& piece, const Library& library, const std::string& id = "") {
        XmlNode& copy = definitions.children.emplace_back(piece);
        if (&piece == &library.root && library.IsScene())
            Remove(HiddenIds(SceneScriptOf(library.file), id == Ending), copy);
        Localise(copy, library);
        return copy;
    }

    // Turns "file.svg#id" or "#id", as written in a library, into an id of the result.
    std::string Resolve(std::string_view reference, const XmlNode& node, const Library& from) {
        const size_t mark = reference.find('#');
        const std::string id(reference.substr(mark + 1));
        const fs::path file =
            mark == 0 || mark == reference.npos ? from.file : Beside(from.file, reference.substr(0, mark));
        if (file != from.file && !fs::is_regular_file(file))
            throw ContentError(from.file, node.line, "there is no file " + file.string());
        const Library& library = file == own.file ? own : LoadLibrary(file);
        const XmlNode* piece = library.Find(id);
        if (!piece || piece == &own.root)
            throw ContentError(from.file, node.line,
                               "nothing in " + file.filename().string() + " has the id \"" + id + "\"");

        const std::string localId = Prefix(library) + id;
        if (&library != &own && copied.insert(localId).second)
            Copy(*piece, library, id).attributes["id"] = localId;
        return localId;
    }

    void LocaliseUrls(std::string& text, const XmlNode& node, const Library& from) {
        for (size_t at = 0; (at = text.find("url(", at)) != text.npos; ++at) {
            const size_t end = text.find(')', at);
            const auto words = SplitAtAny(text.substr(at + 4, end - at - 4), AroundReference);
            if (end != text.npos && words.size() == 1 && !words[0].starts_with("data:"))
                text.replace(at, end - at, "url(#" + Resolve(words[0], node, from));
        }
    }

    void Localise(XmlNode& node, const Library& from) {
        const std::string prefix = Prefix(from);
        if (&from != &own) {
            // An inner element that is referred to gets a copy of its own.
            node.attributes.erase("id");
            node.origin = from.file;
        }
        for (auto& [name, value] : node.attributes) {
            const bool isLink = name.ends_with("href") && node.name != "image" && node.name != "a";
            if (isLink ||
                ((name == "data-icon" || name == "data-light") && value != "none" && !value.starts_with("url("))) {
                value = "#" + Resolve(value, node, from);
            } else if (name == "class") {
                for (const std::string& word : SplitAtAny(std::exchange(value, ""), Blanks))
                    value += (value.empty() ? "" : " ") + prefix + word;
            } else {
                LocaliseUrls(value, node, from);
            }
        }
        if (node.name == "style") {
            std::string sheet = PrefixSelectors(node.InnerText(), prefix);
            LocaliseUrls(sheet, node, from);
            node.children = {{.text = sheet}};
        }
        for (XmlNode& child : node.children)
            if (!child.name.empty())
                Localise(child, from);
    }

    Library own;
    XmlNode definitions{.name = "defs"};
    std::map<const Library*, std::string> prefixes;
    std::set<std::string> takenPrefixes;
    std::set<std::string> copied;
};

// Searches the bare text, since this runs for every picture in every build.
std::set<fs::path> NamedFiles(const fs::path& file) {
    constexpr std::string_view Mark = ".svg#";
    std::set<std::string> names;
    const std::string text = fs::is_regular_file(file) ? ReadFile(file) : "";
    for (size_t at = 0; (at = text.find(Mark, at)) != text.npos; ++at) {
        const size_t start = text.find_last_of(AroundReference, at) + 1;
        names.insert(text.substr(start, at + Mark.size() - 1 - start));
    }
    std::set<fs::path> files;
    for (const std::string& name : names) {
        files.insert(Beside(file, name));
        if (const fs::path script = SceneScriptOf(Beside(file, name)); fs::exists(script))
            files.insert(script);
    }
    return files;
}

} // namespace

XmlNode ReadSvg(const fs::path& file) {
    return Inliner(file).Run();
}

std::vector<fs::path> ListKitFiles(const fs::path& file) {
    static std::mutex mutex;
    static std::map<fs::path, std::set<fs::path>> named;
    const std::scoped_lock lock(mutex);

    std::vector<fs::path> files{file.lexically_normal()};
    for (size_t index = 0; index < files.size(); ++index) {
        const auto [entry, isNew] = named.try_emplace(files[index]);
        if (isNew)
            entry->second = NamedFiles(entry->first);
        for (const fs::path& other : entry->second)
            if (std::ranges::find(files, other) == files.end())
                files.push_back(other);
    }
    files.erase(files.begin());
    return files;
}

std::string ReferredId(std::string_view reference) {
    reference.remove_prefix(reference.find('#') + 1);
    return std::string(reference.substr(0, reference.find(')')));
}

} // namespace vistrel::tools
