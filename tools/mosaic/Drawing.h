#pragma once

#include "picture/Svg.h"

#include <memory>

namespace vistrel::tools {

// See "Scenery" in content/levels/maps/README.md.
enum class Layer { Ground, Flat, Things, Front };

// Something that a drawing places.
struct Element {
    std::vector<const XmlNode*> path; // from the outermost group down to itself
    XmlNode look;                     // itself with the paints that it inherits, but not its place
    cairo_matrix_t toUnits{};         // of the look
    cairo_matrix_t parentToUnits{};
    Layer layer = Layer::Things;
    std::optional<double> foot; // the y that it is sorted by; none for its lowest point
    double z = 0;               // added to that

    const XmlNode& Source() const { return *path.back(); }
    // The innermost group with this attribute, or itself. Null when there is none.
    const XmlNode* Within(const std::string& attribute) const;
    // The innermost element of the look.
    XmlNode& Leaf();
    // How much larger than its look it is, along the longer axis.
    double Scale() const;
};

// An SVG file too large to be drawn whole, taken apart into elements that are drawn each by itself.
class Drawing {
public:
    using IsWhole = std::function<bool(const XmlNode& node, const XmlNode& parent)>;

    explicit Drawing(const std::filesystem::path& file);
    Drawing(const Drawing&) = delete;

    const XmlNode& Root() const { return root; }
    Point Size() const { return size; }
    const XmlNode* Find(const std::string& reference) const;

    // What a group draws, in the order of the file and in the group's own units. Groups are looked into, unless
    // `isWhole` says otherwise.
    std::vector<Element> Flatten(const XmlNode& group, Layer layer, const IsWhole& isWhole) const;
    // One look of several elements, each at its place.
    static XmlNode Join(std::span<const Element> elements);
    // Puts a copy of its definition in the place of a <use>.
    void Expand(XmlNode& use) const;

    // A look as a picture of its own, which is the root's last child. Without a window, in pixels, it just fits.
    std::unique_ptr<Svg> Frame(const XmlNode& look, double pixelsPerUnit, std::optional<Box> window = {}) const;

    // None when the element has no such attribute. A count of 0 asks for any number of pairs.
    std::vector<double> Numbers(const XmlNode& node, const std::string& attribute, size_t count) const;
    ContentError Error(const XmlNode& where, const std::string& message) const;

private:
    struct Flattener;

    void Index(const XmlNode& node);
    void ExpandSplit(XmlNode& node, int depth);
    void CollectReferred(const XmlNode& node, std::vector<const XmlNode*>& referred) const;

    std::filesystem::path file;
    XmlNode root;
    Point size;
    std::unordered_map<std::string, const XmlNode*> ids;
    std::vector<const XmlNode*> styles;
};

Point Transformed(const cairo_matrix_t& matrix, Point point);
// First `inner`, then `outer`.
cairo_matrix_t Combined(const cairo_matrix_t& inner, const cairo_matrix_t& outer);
cairo_matrix_t Inverted(cairo_matrix_t matrix);

} // namespace vistrel::tools
