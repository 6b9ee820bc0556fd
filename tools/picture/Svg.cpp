/*
 * Checks an SVG tree and rewrites it in place, ready to be drawn whole or in parts. The
 * constructor settles the pixel bounds, indexes the tree so that filters can be looked up, and
 * then walks down it with the state that children take over. On that walk texts of one emoji
 * become groups of PNG images, and style elements are gathered in one string. A second indexing
 * takes in the new images. Objects and both indexes point into the root's tree, so its nodes must
 * keep their addresses.
 */
#include "picture/Svg.h"

#include "base/Strings.h"
#include "picture/Fonts.h"
#include "picture/ImageFiles.h"
#include "picture/Kit.h"
#include "picture/Transform.h"

#include <set>

namespace vistrel::tools {
namespace {

constexpr int MaxPixelsPerSide = 8192;
constexpr uint8_t FootAlpha = 128;
constexpr Point ShadowOffset{4, 6};
constexpr double ShadowDeviation = 4;
constexpr Pixel ShadowColour{0, 6, 11, 97};

std::optional<double> ParseLength(std::string_view text) {
    if (text.ends_with("px"))
        text.remove_suffix(2);
    return ParseDouble(text);
}

// The size is in units, whatever the number of pixels in the image. It is stretched to fit
// exactly, even where rounding has changed its proportions.
XmlNode ImageElement(const Image& image, Point topLeft, Point size) {
    return {.name = "image",
            .attributes = {{"x", std::to_string(topLeft.x)},
                           {"y", std::to_string(topLeft.y)},
                           {"width", std::to_string(size.x)},
                           {"height", std::to_string(size.y)},
                           {"preserveAspectRatio", "none"},
                           {"href", "data:image/png;base64," + ToBase64(EncodeDraftPng(image))}}};
}

bool IsShape(const XmlNode& node) {
    static const std::set<std::string> Shapes{"rect", "circle", "ellipse", "line", "polyline", "polygon", "path"};
    return Shapes.contains(node.name);
}

} // namespace

// What an element takes over from those around it.
struct Svg::Inherited {
    cairo_matrix_t toUnits{1, 0, 0, 1, 0, 0};
    std::string fontSize;
    std::string fill = "black";
    std::string stroke = "none";
    // Set once a fill-opacity or stroke-opacity is met on the way down. A folded opacity would
    // replace such a value instead of multiplying with it.
    bool hasPaintOpacity = false;
    bool hasShadow = false;
    bool isDefinition = false;
    std::optional<ColourMatrix> light;

    // The renderer gives whatever has an opacity a layer as large as the picture. A shape of one paint looks the same
    // with the opacity moved to that paint, and draws a hundred times faster.
    void FoldOpacity(XmlNode& shape) const {
        const bool isFilled = fill != "none" && shape.name != "line";
        // With two paints the stroke covers the inner half of its width in fill, which would show
        // through if each paint were transparent by itself. A class may bring paints that are not
        // known here.
        if (!shape.Has("opacity") || shape.Has("class") || hasPaintOpacity || isDefinition ||
            (isFilled && stroke != "none"))
            return;
        // A rect with opacity 0.5, a fill and no stroke gets fill-opacity 0.5. A line has no
        // inside, so its stroke takes the opacity.
        shape.attributes[isFilled ? "fill-opacity" : "stroke-opacity"] = shape.Get("opacity");
        shape.attributes.erase("opacity");
    }
};

Box Svg::Object::SolidBounds() const {
    const Image& glyph = *FindColourGlyph(emoji);
    const Box solid = glyph.InkBounds(FootAlpha);
    const double scale = fontSize / GlyphFontSize;
    Box box;
    // Each solid pixel is mapped by its centre, placed as Show places it. Mapping only the corners
    // of the rectangle would give too large a box for a turned glyph.
    for (int y = solid.top; y < solid.bottom; ++y) {
        for (int x = solid.left; x < solid.right; ++x) {
            Point point{foot.x + (x + 0.5 - glyph.Width() / 2.0) * scale, foot.y + (y + 0.5 - solid.bottom) * scale};
            cairo_matrix_transform_point(&toUnits, &point.x, &point.y);
            if (glyph.At(x, y).alpha >= FootAlpha)
                box = box.Union(Box::Around(point));
        }
    }
    return box;
}

Svg::Svg(const std::filesystem::path& source, double pixelsPerUnit, Shadows shadows)
    : Svg(source, ReadSvg(source), pixelsPerUnit, shadows) {}

Svg::Svg(std::filesystem::path source, XmlNode tree, double pixelsPerUnit, Shadows shadows)
    : file(std::move(source)), pixelsPerUnit(pixelsPerUnit), root(std::move(tree)) {
    ReadBounds();
    Index(root, nullptr);
    Prepare(root, {.hasShadow = shadows == Shadows::On});
    // Once more, since emoji have become groups of images.
    places.clear();
    ids.clear();
    Index(root, nullptr);
}

std::string Svg::Property(const XmlNode& node, const std::string& name, const std::string& fallback) {
    for (const std::string& declaration : SplitAtAny(node.Get("style"), ";"))
        if (const auto halves = SplitAtAny(declaration, ":"); halves.size() == 2 && halves[0] == name)
            return halves[1];
    return node.Get(name, fallback);
}

// The light that an element's data-light names; none for "none".
std::optional<ColourMatrix> Svg::ReadLight(const XmlNode& node) const {
    if (node.Get("data-light") == "none")
        return std::nullopt;
    const auto light = ColourMatrix::Read(Find(ReferredId(node.Get("data-light"))));
    if (!light)
        throw Error(node, "data-light must name a filter of one feColorMatrix with 20 values, and with "
                          "color-interpolation-filters=\"sRGB\"");
    return light;
}

void Svg::ReadBounds() {
    const auto view = root.Has("viewBox") ? ParseNumbers(root.Get("viewBox"))
                                          : std::vector<double>{0, 0, Length(root, "width"), Length(root, "height")};
    if (!view || view->size() != 4)
        throw Error(root, "viewBox must be four numbers");
    // Origin and size are rounded apart, so the size does not depend on the origin. At 2 pixels
    // per unit, "10 20 100 50" gives 200 by 100 pixels with the corner at 20, 40.
    bounds = Box{0, 0, Round(view->at(2) * pixelsPerUnit), Round(view->at(3) * pixelsPerUnit)}.Moved(
        Round(view->at(0) * pixelsPerUnit), Round(view->at(1) * pixelsPerUnit));
    // A missing width or height reads as 0 through Length and ends here as an empty box.
    if (bounds.IsEmpty() || std::max(bounds.Width(), bounds.Height()) > MaxPixelsPerSide)
        throw Error(root, "the picture needs a viewBox, or a width and a height, of 1 to " +
                              std::to_string(MaxPixelsPerSide) + " pixels");
    root.attributes["viewBox"] =
        root.Get("viewBox", "0 0 " + std::to_string(view->at(2)) + " " + std::to_string(view->at(3)));
    root.attributes["width"] = std::to_string(bounds.Width());
    root.attributes["height"] = std::to_string(bounds.Height());
    root.attributes["preserveAspectRatio"] = "none";
}

double Svg::Length(const XmlNode& node, const std::string& attribute) const {
    const auto length = ParseLength(node.Get(attribute, "0"));
    if (!length)
        throw Error(node, attribute + " must be a number, not \"" + node.Get(attribute) + "\"");
    return *length;
}

// Goes by a list of names: an element that is not in it, such as defs or clipPath, counts as a
// definition.
bool Svg::IsDrawn(const XmlNode& node) {
    static const std::set<std::string> Others{"svg", "g", "a", "switch", "use", "image", "text"};
    return IsShape(node) || Others.contains(node.name);
}

void Svg::Prepare(XmlNode& node, Inherited inherited) {
    if (node.name == "feDropShadow")
        throw Error(node, "feDropShadow cannot be drawn: use feGaussianBlur, feOffset and feMerge");
    const auto transform = ParseTransform(node.Get("transform"));
    if (!transform)
        throw Error(node, "cannot read the transform \"" + node.Get("transform") + "\"");
    // The first factor applies first: the element's own transform, then those around it.
    cairo_matrix_multiply(&inherited.toUnits, &*transform, &inherited.toUnits);
    inherited.fontSize = Property(node, "font-size", inherited.fontSize);
    inherited.fill = Property(node, "fill", inherited.fill);
    inherited.stroke = Property(node, "stroke", inherited.stroke);
    inherited.hasPaintOpacity |= !(Property(node, "fill-opacity", "") + Property(node, "stroke-opacity", "")).empty();
    inherited.isDefinition |= !IsDrawn(node);
    // The innermost value decides: "none" ends the shadows for all below, and any other value
    // brings them back.
    if (node.Has("data-shadow"))
        inherited.hasShadow = node.Get("data-shadow") != "none";

    if (node.Has("data-light"))
        inherited.light = ReadLight(node);
    if (node.name == "style")
        node.Write(styles);
    // Must follow the reading of the element's own paints, since they decide where the opacity can
    // go.
    if (IsShape(node))
        inherited.FoldOpacity(node);
    if (node.name == "text")
        return PrepareText(node, inherited);
    for (XmlNode& child : node.children)
        if (!child.name.empty())
            Prepare(child, inherited);
}

void Svg::PrepareText(XmlNode& text, const Inherited& inherited) {
    const std::string emoji(Trim(text.InnerText()));
    // Ordinary text stays a text. Emoji mixed with other characters are refused, since the
    // renderer would draw them as black shapes.
    if (!FindColourGlyph(emoji)) {
        if (HasEmoji(emoji))
            throw Error(text, "\"" + emoji + "\" is not exactly one emoji of the font");
        return;
    }
    const auto fontSize = ParseLength(inherited.fontSize);
    if (!fontSize || *fontSize <= 0)
        throw Error(text, emoji + " needs a font-size in units, on itself or on a group around it");

    const Point foot{Length(text, "x") + Length(text, "dx"), Length(text, "y") + Length(text, "dy")};
    Object object{
        &text, emoji, foot, *fontSize, inherited.hasShadow, inherited.isDefinition, inherited.toUnits, inherited.light};
    // Tinting the small picture here is far quicker than a filter in the renderer.
    if (const auto own = ColourMatrix::Read(Find(ReferredId(text.Get("filter"))))) {
        // The element's own filter replaces the light of its surroundings. The attribute goes, or
        // the renderer would tint the picture a second time; any other filter stays on the group.
        object.light = own;
        text.attributes.erase("filter");
    }
    text.name = "g";
    Show(objects.emplace_back(object), emoji);
}

// Can be called again for another emoji. The number of children depends on hasShadow alone, so
// later calls overwrite the same nodes and the indexes stay valid.
void Svg::Show(const Object& object, const std::string& emoji) {
    const Image* glyph = FindColourGlyph(emoji);
    if (!glyph)
        throw Error(*object.group, "\"" + emoji + "\" is not exactly one emoji of the font");
    cairo_matrix_t fromUnits = object.toUnits;
    // A matrix such as that of scale(0) has no inverse. Past this check unitsPerGlyphPixel, a
    // divisor below, cannot be zero either.
    if (cairo_matrix_invert(&fromUnits) != CAIRO_STATUS_SUCCESS)
        throw Error(*object.group, "the transform flattens " + emoji + " to nothing");

    const double scale = object.fontSize / GlyphFontSize;
    const double unitsPerGlyphPixel = scale * std::hypot(object.toUnits.xx, object.toUnits.yx);
    const Point size{glyph->Width() * scale, glyph->Height() * scale};
    const Point corner{object.foot.x - size.x / 2, object.foot.y - glyph->InkBounds(FootAlpha).bottom * scale};

    // The picture's element is filled in place, since callers may hold its address.
    std::list<XmlNode>& children = object.group->children;
    children.resize(object.hasShadow ? 2 : 1);
    if (object.hasShadow) {
        // The light comes from the upper left however the object is turned.
        Point offset = ShadowOffset;
        // Leaves out the translation, as an offset needs. For an object turned by 180 degrees, 4,
        // 6 becomes -4, -6, which its transform turns back.
        cairo_matrix_transform_distance(&fromUnits, &offset.x, &offset.y);
        constexpr int Coarseness = 2;
        const double shadowScale = scale * Coarseness;
        // The blur hides the loss of detail at half size. At 0.5 units per glyph pixel the
        // deviation is 4 / 0.5 = 8 glyph pixels, so 4 in the halved picture; the cap of 16 takes
        // hold below 0.25 units.
        const Image shadow =
            glyph->Resized(glyph->Width() / Coarseness, glyph->Height() / Coarseness)
                .Shadow(std::min(ShadowDeviation / unitsPerGlyphPixel, 16.0) / Coarseness, ShadowColour);
        // From the glyph's corner to that of the shadow's picture, in units. One value serves both
        // axes, so the blur must reach equally far to the left and to the top.
        const double margin = shadow.Bounds().left * shadowScale;
        children.front() = ImageElement(shadow, {corner.x + offset.x + margin, corner.y + offset.y + margin},
                                        {shadow.Width() * shadowScale, shadow.Height() * shadowScale});
    }
    // The renderer enlarges with a blurry filter, so it is handed a picture of about the final size.
    const double growth = std::clamp(unitsPerGlyphPixel * pixelsPerUnit, 1.0, 4.0);
    const Image lit = object.light ? object.light->Apply(*glyph) : *glyph;
    // Only the pixels grow, not the size in units: 1.5 units per glyph pixel at 2 pixels per unit
    // give three times the width and height.
    children.back() = ImageElement(
        growth > 1 ? lit.Resized(Round(lit.Width() * growth), Round(lit.Height() * growth)) : lit, corner, size);
}

const Svg::Object* Svg::FindObject(const XmlNode& group) const {
    const auto found = std::ranges::find(objects, &group, &Object::group);
    return found == objects.end() ? nullptr : &*found;
}

void Svg::Index(const XmlNode& node, const XmlNode* parent) {
    // The number of nodes indexed so far gives the drawing order, parents before children. This
    // needs an empty map at the start: nodes already in it would not raise the count, and would
    // share a number.
    places[&node] = {parent, places.size()};
    // Of several elements with the same id, the first is kept.
    if (node.Has("id"))
        ids.emplace(node.Get("id"), &node);
    for (const XmlNode& child : node.children)
        if (!child.name.empty())
            Index(child, &node);
}

const XmlNode* Svg::Find(const std::string& id) const {
    const auto found = ids.find(id);
    return found == ids.end() ? nullptr : found->second;
}

// Null for the root. A node outside the index, such as one of another tree, makes at() throw.
const XmlNode* Svg::Parent(const XmlNode& node) const {
    return places.at(&node).parent;
}

// Walks outwards, so each further transform is the second factor. A node with translate(5) in a
// group with scale(2) has its origin at 10, 0.
cairo_matrix_t Svg::ToUnits(const XmlNode& node) const {
    cairo_matrix_t all{1, 0, 0, 1, 0, 0};
    for (const XmlNode* at = &node; at; at = Parent(*at))
        if (const auto own = ParseTransform(at->Get("transform")))
            cairo_matrix_multiply(&all, &all, &*own);
    return all;
}

// A node with an origin is reported under that path instead of the drawing's.
ContentError Svg::Error(const XmlNode& where, const std::string& message) const {
    return {where.origin.empty() ? file : std::filesystem::path(where.origin), where.line, message};
}

} // namespace vistrel::tools
