#include "levels/Targets.h"

#include "picture/Kit.h"
#include "picture/Svg.h"

#include <set>

namespace vistrel::tools {
namespace {

const std::string OtherPrefix = "data-other-";

void CollectReferences(const XmlNode& node, std::set<std::string>& ids) {
    if (node.Get("href").starts_with("#")) // a piece of the kit may have the same name as a target
        ids.insert(ReferredId(node.Get("href")));
    for (const XmlNode& child : node.children)
        CollectReferences(child, ids);
}

void CollectTargets(const XmlNode& parent, const std::set<std::string>& referred,
                    std::vector<const XmlNode*>& targets) {
    for (const XmlNode& node : parent.children) {
        if (!Svg::IsDrawn(node))
            continue;
        const bool isMarked =
            node.name == "text" || node.Has("data-name") || node.Has("data-emoji") || node.Has("data-icon");
        const size_t before = targets.size();
        if (!isMarked || !node.Has("id"))
            CollectTargets(node, referred, targets);
        if (node.Has("id") && (isMarked || (targets.size() == before && !referred.contains(node.Get("id")))))
            targets.push_back(&node);
    }
}

bool StatesDifference(const XmlNode& node) {
    return MarksDifference(node) || std::ranges::any_of(node.children, StatesDifference);
}

void Select(XmlNode& node, Copy copy, const std::vector<const XmlNode*>& targets) {
    const bool isPlainTarget = std::ranges::count(targets, &node) > 0 && !StatesDifference(node);
    const std::string only = node.Get("data-copy", isPlainTarget ? "first" : "");
    if (only == (copy == Copy::First ? "second" : "first"))
        node.attributes["display"] = "none";
    if (copy == Copy::Second) {
        for (const auto& [name, value] : std::map(node.attributes))
            if (name.starts_with(OtherPrefix))
                node.attributes[name.substr(OtherPrefix.size())] = value;
        if (node.name == "text" && node.Has("data-other"))
            node.children = {{.text = node.Get("data-other")}};
    }
    for (XmlNode& child : node.children)
        Select(child, copy, targets);
}

} // namespace

std::vector<const XmlNode*> FindTargets(const XmlNode& root) {
    std::set<std::string> referred;
    CollectReferences(root, referred);
    std::vector<const XmlNode*> targets;
    CollectTargets(root, referred, targets);
    return targets;
}

bool MarksDifference(const XmlNode& node) {
    return std::ranges::any_of(node.attributes, [](const auto& attribute) {
        return attribute.first == "data-copy" || attribute.first.starts_with("data-other");
    });
}

void SelectCopy(XmlNode& root, Copy copy) {
    Select(root, copy, FindTargets(root));
}

} // namespace vistrel::tools
