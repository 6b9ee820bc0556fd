#pragma once

#include "base/ContentError.h"
#include "base/Xml.h"
#include "picture/Image.h"

#include <cairo.h>
#include <set>
#include <span>

namespace vistrel {

// An SVG file, ready to be drawn whole or in parts.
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

        Point Centre() const;
    };

    Svg(std::filesystem::path file, double pixelsPerUnit, Shadows shadows);
    Svg(const Svg&) = delete;

    const XmlNode& Root() const { return root; }
    const std::vector<Object>& Objects() const { return objects; }
    const Object* FindObject(const XmlNode& group) const;

    // The view box in pixels. All that is rendered lies in these coordinates: units times pixels per unit.
    const Box& Bounds() const { return bounds; }

    Image Render() const;

    // Only these elements, under the transforms and styles of the groups around them, trimmed.
    Image Render(std::span<const XmlNode* const> parts) const;

    // Puts another emoji in an object's place.
    void Show(const Object& object, const std::string& emoji);

    ContentError Error(const XmlNode& where, const std::string& message) const { return {file, where.line, message}; }

    // Whether an element draws something where it stands, unlike gradients, styles and other definitions.
    static bool IsDrawn(const XmlNode& node);

private:
    struct Inherited;

    void ReadBounds();
    void Prepare(XmlNode& node, Inherited inherited);
    void PrepareText(XmlNode& text, const Inherited& inherited);
    double Length(const XmlNode& node, const std::string& attribute) const;
    bool IsReferredTo(const XmlNode& node) const;
    bool WriteParts(const XmlNode& node, std::span<const XmlNode* const> parts, std::string& out) const;
    Image Rasterise(const std::string& source) const;

    std::filesystem::path file;
    double pixelsPerUnit;
    XmlNode root;
    Box bounds;
    std::vector<Object> objects;
    std::set<std::string> referredIds;
};

} // namespace vistrel
