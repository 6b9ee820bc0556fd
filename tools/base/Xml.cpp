/*
 * Parses a file with libxml2 and copies the result into a tree of XmlNode, which can also be
 * written out again. ReadXml gathers the parser's first fatal error, throws it as a ContentError
 * if there is no document, and otherwise lets Convert walk down from the root. Since the tree
 * holds copies, the libxml2 document is freed on return.
 */
#include "base/Xml.h"

#include "base/ContentError.h"
#include "base/Files.h"
#include "base/Strings.h"

#include <libxml/parser.h>
#include <memory>
#include <mutex>

namespace vistrel::tools {
namespace {

std::string ToString(const xmlChar* text) {
    return text ? reinterpret_cast<const char*>(text) : "";
}

// The default namespace has no prefix, so its elements stay. "xlink" stays as well, and as the
// prefix is not part of the attribute's name, "xlink:href" is stored as "href".
bool IsForeign(const xmlNs* space) {
    return space && space->prefix && ToString(space->prefix) != "xlink";
}

XmlNode Convert(const xmlNode& element) {
    XmlNode node{.name = ToString(element.name), .line = static_cast<int>(xmlGetLineNo(&element))};
    for (const xmlAttr* attribute = element.properties; attribute; attribute = attribute->next)
        if (!IsForeign(attribute->ns) && attribute->children)
            node.attributes[ToString(attribute->name)] = ToString(attribute->children->content);
    // Text becomes a nameless child in its place among the elements, so mixed content keeps its
    // order. Comments and processing instructions match neither branch and drop out.
    for (const xmlNode* child = element.children; child; child = child->next) {
        if (child->type == XML_ELEMENT_NODE && !IsForeign(child->ns))
            node.children.push_back(Convert(*child));
        else if (child->type == XML_TEXT_NODE || child->type == XML_CDATA_SECTION_NODE)
            node.children.push_back({.text = ToString(child->content)});
    }
    return node;
}

// The character's number goes into the reference: '<' becomes "&#60;". The four are plain ASCII,
// so the bytes of longer UTF-8 characters pass unchanged.
void WriteEscaped(std::string& out, const std::string& text) {
    for (const char letter : text) {
        if (letter == '<' || letter == '>' || letter == '&' || letter == '"')
            out += "&#" + std::to_string(letter) + ";";
        else
            out += letter;
    }
}

// Later errors mostly follow from the first, so that is the one to report.
struct FirstError {
    int line = 0;
    std::string message;
};

void KeepFirstError(void* context, xmlErrorPtr error) {
    auto& first = *static_cast<FirstError*>(context);
    // Warnings and recoverable errors don't count. The split drops the line break at the end of
    // libxml2's message.
    if (first.message.empty() && error->level == XML_ERR_FATAL)
        first = {error->line, SplitAtAny(error->message, "\n").at(0)};
}

} // namespace

std::string XmlNode::Get(const std::string& attribute, const std::string& fallback) const {
    const auto found = attributes.find(attribute);
    return found == attributes.end() ? fallback : found->second;
}

std::string XmlNode::InnerText() const {
    std::string all = text;
    for (const XmlNode& child : children)
        all += child.InnerText();
    return all;
}

void XmlNode::WriteOpeningTag(std::string& out) const {
    out += "<" + name;
    for (const auto& [attribute, value] : attributes) {
        out += " " + attribute + "=\"";
        WriteEscaped(out, value);
        out += '"';
    }
    out += '>';
}

void XmlNode::WriteClosingTag(std::string& out) const {
    out += "</" + name + ">";
}

void XmlNode::Write(std::string& out) const {
    // A run of text has no name and no tags, so its characters are all there is to write.
    if (name.empty())
        return WriteEscaped(out, text);
    WriteOpeningTag(out);
    for (const XmlNode& child : children)
        child.Write(out);
    WriteClosingTag(out);
}

XmlNode ReadXml(const fs::path& file) {
    static std::once_flag started;
    std::call_once(started, xmlInitParser);

    const std::string bytes = ReadFile(file);
    FirstError error;
    xmlSetStructuredErrorFunc(&error, KeepFirstError);
    // NONET keeps the parser from fetching anything over the network, and BIG_LINES lets line
    // numbers go past 65535.
    const std::unique_ptr<xmlDoc, decltype(&xmlFreeDoc)> document(
        xmlReadMemory(bytes.data(), static_cast<int>(bytes.size()), nullptr, nullptr,
                      XML_PARSE_NONET | XML_PARSE_BIG_LINES),
        xmlFreeDoc);
    // The handler points to the local `error`, so it must be taken off before this function
    // returns or throws.
    xmlSetStructuredErrorFunc(nullptr, nullptr);
    if (!document)
        throw ContentError(file, error.line, "not well-formed XML: " + error.message);
    return Convert(*xmlDocGetRootElement(document.get()));
}

} // namespace vistrel::tools
