#include "engine/scene/Templates.h"

#include "engine/base/Log.h"
#include "engine/data/Paths.h"
#include "engine/io/Resources.h"
#include "engine/scene/NodePlace.h"

#include <stdexcept>

namespace vistrel {

template class Single<Templates>;
namespace {

// Where "use" looks.
constexpr std::string_view partsFolder = "UIPrefab/";
constexpr int maxUseDepth = 8;
constexpr int maxUses = 5000;

// The keys of a node, beside its components and children.
struct NodeKeys {
    std::string name;
    std::string field;
    std::string tag;
    int layer = 0;
    bool active = true;
    NodePlace place;
    std::optional<bool> mirror;
};

template <class F> void Describe(F& f, NodeKeys& r) {
    f("name", r.name);
    f("field", r.field);
    f("tag", r.tag);
    f("layer", r.layer);
    f("active", r.active);
    Describe(f, r.place);
    f("mirror", r.mirror);
}

bool IsComponentKey(std::string_view key) {
    return !key.empty() && key[0] >= 'A' && key[0] <= 'Z';
}

} // namespace

class Templates::Builder {
public:
    Builder(const Templates& templates, std::string_view source) : templates(templates), source(source) {}

    std::unique_ptr<Node> Run(const Json& json) {
        Json root = Expand(json, 0);
        if (!json.Find("name"))
            root.Set("name", paths::LastName(source));
        auto node = std::make_unique<Node>();
        Build(*node, root);
        return node;
    }

private:
    const std::optional<Json>& ReadPart(const std::string& path) {
        const auto [part, isNew] = parts.try_emplace(path);
        if (const auto text = isNew ? Resources::I().Read(path) : std::nullopt)
            part->second = Json::ParseOrLog(*text, path);
        return part->second;
    }

    // Resolves "use" and "set" all the way down.
    Json Expand(const Json& json, int depth) {
        Json expanded = Json::Object();
        if (const Json* use = json.Find("use")) {
            const std::string path = Concat(partsFolder, use->AsString());
            if (depth == maxUseDepth || ++uses > maxUses)
                Log::Error(source, ": \"", path, "\" uses itself");
            else if (const std::optional<Json>& part = ReadPart(path))
                expanded = Expand(*part, depth + 1);
            else
                Log::Error(source, ": there is no \"", path, "\" to use");
            if (!expanded.Find("name"))
                expanded.Set("name", paths::LastName(path));
        }
        Apply(expanded, json, depth);
        return expanded;
    }

    void Apply(Json& node, const Json& changes, int depth) {
        for (const auto& [key, value] : changes.Entries())
            if (key != "use" && key != "set" && key != "children")
                node.Member(key).Overlay(value);
        Json::Array& children = node.Member("children").List();
        for (const auto& [path, change] : changes["set"].Entries()) {
            const size_t slash = path.find('/');
            const auto child = std::ranges::find(children, path.substr(0, slash),
                                                 [](const Json& json) { return json["name"].AsString(); });
            if (child == children.end())
                Log::Error(source, ": there is no \"", path, "\" to set");
            else if (slash == path.npos)
                Apply(*child, change, depth);
            else
                Apply(*child, Json::Object({{"set", Json::Object({{path.substr(slash + 1), change}})}}), depth);
        }
        for (const Json& child : changes["children"].Items())
            children.push_back(Expand(child, depth));
    }

    void Build(Node& node, const Json& json) {
        ReadProblems problems;
        Json plain = Json::Object();
        for (const auto& [key, value] : json.Entries())
            if (!IsComponentKey(key) && key != "children")
                plain.Set(key, value);
        NodeKeys keys;
        FromJson(plain, keys, &problems);
        node.name = keys.name;
        node.field = keys.field;
        node.tag = keys.tag;
        node.layer = keys.layer;
        node.activeSelf = keys.active;
        keys.place.Put(node);
        node.SetMirror(keys.mirror);

        for (const auto& [key, value] : json.Entries())
            if (IsComponentKey(key) && !value.IsNull())
                AddComponent(node, key, value, problems);
        for (const std::string& line : problems.lines)
            Log::Error(source, ": ", node.Path(), line.starts_with(':') ? "" : ": ", line);

        for (const Json& child : json["children"].Items())
            Build(node.AddChild({}), child);
    }

    void AddComponent(Node& node, const std::string& name, const Json& json, ReadProblems& problems) {
        const auto found = templates.types.find(name);
        if (found == templates.types.end()) {
            problems.lines.push_back(Concat("unknown component \"", name, "\""));
            return;
        }
        const ComponentType& type = found->second;
        std::unique_ptr<Component> component = type.make();
        component->type = &type;
        component->enabled = json["enabled"].AsBool(true);
        problems.Enter(name);
        detail::FieldReader fields{json, &problems, {"enabled"}};
        type.read(*component, fields);
        problems.AddUnknownKeys(json, fields.keys);
        problems.Leave();
        node.Attach(std::move(component));
    }

    const Templates& templates;
    std::string_view source;
    std::map<std::string, std::optional<Json>> parts;
    int uses = 0;
};

Templates::Templates() {
    Resources::I().onReload.Add(listening, [this] {
        for (auto& [path, original] : std::exchange(originals, {}))
            formerOriginals[path] = std::move(original);
    });
}

void Templates::AddType(std::string name, const ComponentType& type) {
    if (const auto [entry, isNew] = types.emplace(name, type); !isNew && *entry->second.info != *type.info)
        Log::Error("Two components are registered as \"", name, "\"");
}

const Node* Templates::Find(std::string_view path) {
    if (const auto known = originals.find(path); known != originals.end())
        return known->second.get();
    const std::optional<std::string> text = Resources::I().Read(path);
    return originals.emplace(path, text ? Parse(*text, path) : nullptr).first->second.get();
}

Node& Templates::Instantiate(std::string_view path, Node& parent) {
    const Node* original = Find(path);
    if (!original)
        throw std::runtime_error(Concat("there is no template \"", path, "\""));
    Node& instance = original->Clone(parent);
    const bool isSpoilt = TakeBack(path, instance);
    if (!isSpoilt && std::ranges::none_of(instance.Components(), &Component::HasFailed))
        return instance;
    instance.DestroyNow();
    if (isSpoilt)
        return Instantiate(path, parent);
    throw std::runtime_error(Concat("\"", path, "\" cannot be used"));
}

bool Templates::TakeBack(std::string_view path, const Node& instance) {
    const auto former = formerOriginals.find(path);
    if (former == formerOriginals.end() || !former->second ||
        std::ranges::none_of(instance.GetAll<Component>(), &Component::HasFailed))
        return false;
    originals[former->first] = std::move(former->second);
    formerOriginals.erase(former);
    Log::Warning(path, " stays as it was");
    return true;
}

std::unique_ptr<Node> Templates::Parse(std::string_view text, std::string_view source) {
    return Builder(*this, source).Run(Json::ParseOrLog(text, source));
}

std::unique_ptr<Component> Templates::Copy(const Component& component) const {
    for (auto entry = types.begin(); !component.type && entry != types.end(); ++entry)
        if (*entry->second.info == typeid(component))
            component.type = &entry->second;
    if (!component.type)
        return nullptr;
    std::unique_ptr<Component> copy = component.type->make();
    copy->type = component.type;
    copy->enabled = component.enabled;
    component.type->copy(component, *copy);
    return copy;
}

} // namespace vistrel
