#pragma once

#include <filesystem>
#include <list>
#include <map>
#include <string>

namespace vistrel::tools {

// An element of an XML file, or, when it has no name, a run of text between elements.
// Children keep their addresses while the tree is edited or moved.
struct XmlNode {
    std::string name;
    std::string text;
    std::map<std::string, std::string> attributes;
    std::list<XmlNode> children;
    int line = 0;
    std::string origin; // the file that it was copied from, if that is not the one that holds it

    bool Has(const std::string& attribute) const { return attributes.contains(attribute); }
    std::string Get(const std::string& attribute, const std::string& fallback = "") const;
    std::string InnerText() const;

    void WriteOpeningTag(std::string& out) const;
    void WriteClosingTag(std::string& out) const;
    void Write(std::string& out) const;
};

// Gives the root element. What belongs to other vocabularies, such as an editor's notes, is dropped.
XmlNode ReadXml(const std::filesystem::path& file);

} // namespace vistrel::tools
