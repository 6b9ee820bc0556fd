#pragma once

#include "base/ContentError.h"
#include "base/Xml.h"
#include "picture/ColourMatrix.h"
#include "picture/Image.h"

#include <cairo.h>
#include <functional>
#include <span>
#include <unordered_map>

namespace vistrel::tools {

// An SVG file with the kit pieces that it uses, ready to be drawn whole or in parts.
// The renderer draws colour glyphs as black shapes and is slow at filters, so each text that is one emoji is turned
// into a group of two images: its shadow and its picture.
class Svg {
public:
    enum class Shadows { Off, On };

    // An emoji of the picture.
    struct Object {
        XmlNode* group = nullptr; // what was the text; it keeps the attributes, and its last child is the picture
        std::string emoji;
        Point foot; // in the group's own units
        double fontSize = 0;
        bool hasShadow = false;
        bool isDefinition = false; // only drawn where it is referred to
        cairo_matrix_t toUnits{};
        std::optional<ColourMatrix> light;

        // Around its solid pixels, in the units of the view box.
        Box SolidBounds() const;
    };

    Svg(const std::filesystem::path& file, double pixelsPerUnit, Shadows shadows);
    // For a tree that came from ReadSvg, and may have been edited since.
    Svg(std::filesystem::path file, XmlNode tree, double pixelsPerUnit, Shadows shadows);
    Svg(const Svg&) = delete;

    const XmlNode& Root() const { return root; }
    const std::vector<Object>& Objects() const { return objects; }
    const Object* FindObject(const XmlNode& group) const;
    const XmlNode* Find(const std::string& id) const;
    const XmlNode* Parent(const XmlNode& node) const;

    // From an element's own coordinates, its transform included, to those of the view box.
    cairo_matrix_t ToUnits(const XmlNode& node) const;

    // The view box in pixels. All that is rendered lies in these coordinates: units times pixels per unit.
    const Box& Bounds() const { return bounds; }

    Image Render() const;

    // Only these elements, under the transforms and styles of the groups around them, trimmed.
    Image Render(std::span<const XmlNode* const> parts) const;

    // An element on its own, fitted into a square: without its transform, and without the transforms, filters and
    // clipping of the groups around it. It still inherits their paints. Empty when it draws nothing.
    Image RenderIcon(const XmlNode& node, int side) const;

    // The box around each element in pixels, found without drawing. Filters and clipping are not taken into account.
    std::vector<Box> Measure(std::span<const XmlNode* const> parts) const;

    // Puts another emoji in an object's place.
    void Show(const Object& object, const std::string& emoji);

    ContentError Error(const XmlNode& where, const std::string& message) const;

    // Whether an element draws something where it stands, unlike gradients, styles and other definitions.
    static bool IsDrawn(const XmlNode& node);

    // A presentation property, from the style attribute or from an attribute of its own.
    static std::string Property(const XmlNode& node, const std::string& name, const std::string& fallback = "");

private:
    struct Inherited;

    void ReadBounds();
    void Prepare(XmlNode& node, Inherited inherited);
    void PrepareText(XmlNode& text, const Inherited& inherited);
    double Length(const XmlNode& node, const std::string& attribute) const;
    std::optional<ColourMatrix> ReadLight(const XmlNode& node) const;
    void Index(const XmlNode& node, const XmlNode* parent);

    bool NeedsLayer(const XmlNode& node, int depth = 0) const;
    void SplitAtLayers(const XmlNode& node, std::vector<const XmlNode*>& pieces) const;
    void WriteInPlace(std::span<const XmlNode* const> parts, std::string& out,
                      const std::function<void(const XmlNode&)>& writePart) const;
    std::string Document(const std::string& body, const Box& window) const;
    void Draw(std::span<const XmlNode* const> parts, const Box& window, Image& image) const;
    Image RenderParts(std::span<const XmlNode* const> parts, bool cropped) const;

    struct Place {
        const XmlNode* parent = nullptr;
        size_t order = 0;
    };

    std::filesystem::path file;
    double pixelsPerUnit;
    XmlNode root;
    Box bounds;
    std::vector<Object> objects;
    std::unordered_map<const XmlNode*, Place> places;
    std::unordered_map<std::string, const XmlNode*> ids;
    std::string styles;
};

} // namespace vistrel::tools
