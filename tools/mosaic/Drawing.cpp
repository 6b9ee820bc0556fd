/*
 * Takes an SVG tree apart into elements, each with a look, a matrix and a place in the sorting
 * order, and turns looks back into small SVGs. The constructor indexes ids and style sheets, then
 * expands split uses. Flatten walks the tree with a Flattener, which moves the place of uses and
 * emoji, and the size of emoji, out of the look into the matrix, so that like pieces get equal
 * looks. Frame adds the definitions that a look refers to. Elements point into the tree, so the
 * Drawing must outlive them.
 */
#include "mosaic/Drawing.h"

#include "base/Strings.h"
#include "picture/Fonts.h"
#include "picture/Kit.h"
#include "picture/Transform.h"

#include <array>

namespace vistrel::tools {
namespace {

// Expansions within each other; the 33rd throws, or a piece that holds itself would grow forever.
constexpr int MaxSplitDepth = 32;
// In pixels, for the longer side of a measured box. Beyond it Frame looks at rendered ink instead.
constexpr int LargestTrustedBox = 2000;
constexpr double EmojiLookSize = 100;
constexpr cairo_matrix_t Identity{1, 0, 0, 1, 0, 0};

using Attributes = std::map<std::string, std::string>;

// Always six decimals, so equal numbers give equal text: 1 and 0.5 become "1.000000 0.500000".
std::string Listed(std::initializer_list<double> numbers) {
    std::string text;
    for (const double number : numbers)
        text += (text.empty() ? "" : " ") + std::to_string(number);
    return text;
}

// Without what says where an element stands and what it is for.
Attributes LookOf(const XmlNode& node) {
    Attributes attributes = node.attributes;
    std::erase_if(attributes, [&](const auto& attribute) {
        const std::string& name = attribute.first;
        if (name.starts_with("data-"))
            return name != "data-light" && name != "data-shadow";
        // Flatten hands the root's attributes down as paints, so its viewBox and size must not get
        // into the looks.
        return name == "id" || name == "transform" ||
               (node.name == "svg" && (name == "viewBox" || name == "width" || name == "height"));
    });
    return attributes;
}

// These act on the group as one picture. Drawn singly, overlapping members of a half transparent
// group would show through each other.
bool HasEffect(const XmlNode& group) {
    return std::ranges::any_of(std::array{"opacity", "filter", "mask", "clip-path"},
                               [&](const char* name) { return !Svg::Property(group, name).empty(); });
}

bool HoldsPieces(const XmlNode& node) {
    return node.name == "use" || node.name == "text" || std::ranges::any_of(node.children, HoldsPieces);
}

} // namespace

Point Transformed(const cairo_matrix_t& matrix, Point point) {
    cairo_matrix_transform_point(&matrix, &point.x, &point.y);
    return point;
}

cairo_matrix_t Combined(const cairo_matrix_t& inner, const cairo_matrix_t& outer) {
    cairo_matrix_t both;
    cairo_matrix_multiply(&both, &inner, &outer);
    return both;
}

// Needs a matrix that can be inverted, as those of elements can: Flattener::Add refuses the
// others.
cairo_matrix_t Inverted(cairo_matrix_t matrix) {
    cairo_matrix_invert(&matrix);
    return matrix;
}

const XmlNode* Element::Within(const std::string& attribute) const {
    // The path starts with the group given to Flatten, so that group's attributes count, but not
    // those of groups around it.
    const auto found =
        std::find_if(path.rbegin(), path.rend(), [&](const XmlNode* node) { return node->Has(attribute); });
    return found == path.rend() ? nullptr : *found;
}

XmlNode& Element::Leaf() {
    // Each wrapper has exactly one child, so the last child is the next step inwards.
    XmlNode* leaf = &look;
    // Only the wrappers come from no line of a file.
    while (leaf->line == 0)
        leaf = &leaf->children.back();
    return *leaf;
}

double Element::Scale() const {
    // The lengths of the transformed x and y unit vectors, so turning changes nothing: scales of 3
    // and 0.5 give 3 at any angle.
    return std::max(std::hypot(toUnits.xx, toUnits.yx), std::hypot(toUnits.xy, toUnits.yy));
}

// Walks down from a group and appends to `elements` in file order. Inherited is passed by value,
// so what one child changes does not reach its siblings.
struct Drawing::Flattener {
    // What a group hands down.
    struct Inherited {
        Element element;
        // Paints are merged, so that equal looks are written alike. A style sheet would outrank what is merged into
        // its element, so a group with a class or a style stays a wrapper.
        std::vector<Attributes> wrappers;
        Attributes paints;
    };

    void VisitChildren(const XmlNode& group, Inherited inherited) {
        Attributes paints = LookOf(group);
        // Merging keeps the keys already there, so the group's own paint outranks the inherited
        // one.
        paints.merge(inherited.paints);
        inherited.paints = std::move(paints);
        if (group.Has("class") || group.Has("style")) {
            inherited.wrappers.push_back(inherited.paints);
            // The wrapper now carries the paints. Only the font-size also goes on, since Add needs
            // it to work out an emoji's scale.
            std::erase_if(inherited.paints, [](const auto& paint) { return paint.first != "font-size"; });
        }
        for (const XmlNode& child : group.children)
            if (Svg::IsDrawn(child))
                Visit(child, group, inherited);
    }

    void Visit(const XmlNode& node, const XmlNode& parent, Inherited inherited) {
        Element& element = inherited.element;
        const auto transform = ParseTransform(node.Get("transform"));
        if (!transform)
            throw drawing.Error(node, "cannot read the transform \"" + node.Get("transform") + "\"");
        element.path.push_back(&node);
        // Taken before the element's own transform joins in, so it still leads from the parent's
        // units.
        element.parentToUnits = element.toUnits;
        element.toUnits = Combined(*transform, element.toUnits);
        element.layer = node.Has("data-layer") ? ReadLayer(node) : element.layer;
        // Unlike the layer, where the innermost wins, heights add up: 10 on a group and 5 on its
        // child make 15.
        element.z += Number(node, "data-z");

        const bool isStack = node.Has("data-stack");
        // Only a plain group is opened. A stack without any <use> or text also stays whole, as it
        // has no pieces to take apart.
        if (node.name != "g" || isWhole(node, parent) || HasEffect(node) || (isStack && !HoldsPieces(node)))
            return Add(node, std::move(inherited));
        // A foot set by a stack further out stays, so nested stacks sort as one.
        if (isStack && !element.foot && node.Has("transform"))
            element.foot = element.toUnits.y0;
        // An index rather than an iterator, because the visits below make the vector grow.
        const size_t first = elements.size();
        VisitChildren(node, inherited);
        // A stack with no origin of its own stands where its first piece does.
        if (isStack && !element.foot) {
            // Members with feet of none, 40 and 55 all get 40, so the stack is not torn apart in
            // sorting. If none has a foot, all stay without.
            const std::span members = std::span(elements).subspan(first);
            const auto piece = std::ranges::find_if(members, [](const Element& one) { return one.foot.has_value(); });
            const std::optional<double> foot = piece == members.end() ? std::nullopt : piece->foot;
            for (Element& member : members)
                member.foot = foot;
        }
    }

    void Add(const XmlNode& node, Inherited inherited) {
        Element& element = inherited.element;
        XmlNode& leaf = element.look = node;
        leaf.attributes = LookOf(node);
        // As in VisitChildren, the element's own attributes win.
        leaf.attributes.merge(inherited.paints);

        // A colour that it does not use must not set it apart from its like.
        if (!leaf.Has("class") && inherited.wrappers.empty() && !TakesColour(leaf))
            leaf.attributes.erase("color");

        const bool isEmoji = node.name == "text" && HasEmoji(node.InnerText());
        if (node.name == "use" || isEmoji) {
            // The place goes into the matrix, so the same piece at two places has one look. This
            // must precede the scaling below: cairo applies the newest step first, and a later
            // translation would be shrunk with the emoji.
            cairo_matrix_translate(&element.toUnits, Number(node, "x"), Number(node, "y"));
            // Read after the merge, so a size from a group counts, and before the attribute is
            // erased.
            const double fontSize = ParseDouble(leaf.Get("font-size")).value_or(0);
            for (const char* name : {"x", "y", "font-size"})
                leaf.attributes.erase(name);
            if (isEmoji && fontSize <= 0)
                throw drawing.Error(node, "an emoji needs a font-size, on itself or on a group around it");
            if (isEmoji) {
                // A font-size of 25 scales by 0.25 and the look says 100, so the size on the
                // drawing is the same while all sizes share one look.
                cairo_matrix_scale(&element.toUnits, fontSize / EmojiLookSize, fontSize / EmojiLookSize);
                leaf.attributes["font-size"] = Listed({EmojiLookSize});
            }
        }
        // Comes after the translation, so that the piece's own y is part of its foot.
        if (!element.foot && (node.name == "use" || isEmoji || (node.name == "g" && node.Has("transform"))))
            element.foot = element.toUnits.y0;
        // The determinant is zero, so the element has no area and its matrix no inverse.
        if (element.toUnits.xx * element.toUnits.yy == element.toUnits.xy * element.toUnits.yx)
            throw drawing.Error(node, "the transform flattens it to nothing");

        // The innermost wrapper is last in the list and goes around the look first; the outermost
        // ends up outside.
        for (; !inherited.wrappers.empty(); inherited.wrappers.pop_back()) {
            XmlNode wrapper{.name = "g", .attributes = inherited.wrappers.back()};
            wrapper.children.push_back(std::move(element.look));
            element.look = std::move(wrapper);
        }
        elements.push_back(std::move(element));
    }

    // Whether "color" can change how the node looks. A class counts as yes, since a style sheet
    // may use the colour.
    bool TakesColour(const XmlNode& node) {
        const auto names = [](const auto& attribute) {
            return attribute.second.find("currentColor") != std::string::npos;
        };
        if (node.Has("class") || std::ranges::any_of(node.attributes, names))
            return true;
        if (const XmlNode* used = node.name == "use" ? drawing.Find(node.Get("href")) : nullptr) {
            // The false entered first ends the recursion when a definition refers to itself; the
            // real answer then replaces it.
            if (takesColour.emplace(used, false).second)
                takesColour[used] = TakesColour(*used);
            return takesColour[used];
        }
        return std::ranges::any_of(node.children, [&](const XmlNode& child) { return TakesColour(child); });
    }

    Layer ReadLayer(const XmlNode& node) const {
        // In the order of the enum Layer, since the position becomes the value: "things" is at 2,
        // which is Layer::Things.
        constexpr std::array<std::string_view, 4> Names{"ground", "flat", "things", "front"};
        const auto found = std::ranges::find(Names, node.Get("data-layer"));
        if (found == Names.end())
            throw drawing.Error(node, "data-layer is ground, flat, things or front");
        return static_cast<Layer>(found - Names.begin());
    }

    // 0 without the attribute; otherwise Numbers returns exactly one number or throws.
    double Number(const XmlNode& node, const std::string& attribute) const {
        return node.Has(attribute) ? drawing.Numbers(node, attribute, 1)[0] : 0;
    }

    const Drawing& drawing;
    const IsWhole& isWhole;
    std::vector<Element> elements;
    std::map<const XmlNode*, bool> takesColour; // of each definition
};

Drawing::Drawing(const fs::path& source) : file(source), root(ReadSvg(source)) {
    const std::vector<double> view = Numbers(root, "viewBox", 4);
    if (view.empty() || view[0] != 0 || view[1] != 0 || view[2] < 1 || view[3] < 1)
        throw Error(root, "the viewBox must be \"0 0 width height\"");
    size = {view[2], view[3]};
    // Must come before ExpandSplit, which finds definitions through the index. The copies made
    // there are not indexed, so ids keep naming the originals.
    Index(root);
    ExpandSplit(root, 0);
}

void Drawing::Index(const XmlNode& node) {
    // Of several nodes with the same id, the first in the file counts.
    if (node.Has("id"))
        ids.emplace(node.Get("id"), &node);
    if (node.name == "style")
        styles.push_back(&node);
    for (const XmlNode& child : node.children)
        Index(child);
}

// Null for an unknown id: Expand makes that an error, the other callers pass over it.
const XmlNode* Drawing::Find(const std::string& reference) const {
    const auto found = ids.find(ReferredId(reference));
    return found == ids.end() ? nullptr : found->second;
}

void Drawing::Expand(XmlNode& use) const {
    const XmlNode* definition = Find(use.Get("href"));
    if (!definition)
        throw Error(use, "a <use> needs an href");
    XmlNode copy = *definition;
    copy.attributes.erase("id");
    // SVG applies the rightmost step first, so x and y move the piece inside its transform:
    // "scale(2)" with x 10 shifts it by 20.
    use.attributes["transform"] += " translate(" + use.Get("x", "0") + " " + use.Get("y", "0") + ")";
    for (const char* name : {"href", "x", "y"})
        use.attributes.erase(name);
    use.name = "g";
    use.children = {std::move(copy)};
}

void Drawing::ExpandSplit(XmlNode& node, int depth) {
    // Either side may ask for the split. The children are visited after the expansion, so split
    // pieces within the copy are expanded too.
    if (const XmlNode* used = node.name == "use" ? Find(node.Get("href")) : nullptr;
        used && (node.Has("data-split") || used->Has("data-split"))) {
        if (++depth > MaxSplitDepth)
            throw Error(node, "the piece holds itself");
        Expand(node);
    }
    for (XmlNode& child : node.children)
        if (Svg::IsDrawn(child))
            ExpandSplit(child, depth);
}

std::vector<Element> Drawing::Flatten(const XmlNode& group, Layer layer, const IsWhole& isWhole) const {
    Flattener flattener{*this, isWhole};
    // Starting from Identity leaves out the group's own transform. A group other than the root
    // still gets the root's paints, but not those of groups in between; for the root,
    // VisitChildren adds them itself.
    flattener.VisitChildren(group, {.element = {.path = {&group}, .toUnits = Identity, .layer = layer},
                                    .paints = &group == &root ? Attributes{} : LookOf(root)});
    return std::move(flattener.elements);
}

XmlNode Drawing::Join(std::span<const Element> elements) {
    XmlNode all{.name = "g"};
    for (const Element& element : elements) {
        const cairo_matrix_t& m = element.toUnits;
        XmlNode& placed = all.children.emplace_back(XmlNode{.name = "g"});
        // SVG's order for a matrix, column by column. Later elements are drawn over earlier ones.
        placed.attributes["transform"] = "matrix(" + Listed({m.xx, m.yx, m.xy, m.yy, m.x0, m.y0}) + ")";
        placed.children.push_back(element.look);
    }
    return all;
}

void Drawing::CollectReferred(const XmlNode& node, std::vector<const XmlNode*>& referred) const {
    const auto search = [&](const std::string& text) {
        // Finds url(#a), href="#a" and references in style text alike. A colour such as #fff is
        // looked up too and skipped if no id has that name.
        for (size_t at = 0; (at = text.find('#', at)) != text.npos; ++at) {
            const XmlNode* found = Find(text.substr(at));
            // Entering a node before its own references ends cycles. The root is left out, as it
            // would bring the whole drawing along.
            if (found && found != &root && std::ranges::count(referred, found) == 0) {
                referred.push_back(found);
                CollectReferred(*found, referred);
            }
        }
    };
    search(node.text);
    for (const auto& [name, value] : node.attributes)
        search(value);
    for (const XmlNode& child : node.children)
        CollectReferred(child, referred);
}

std::unique_ptr<Svg> Drawing::Frame(const XmlNode& look, double pixelsPerUnit, std::optional<Box> window) const {
    std::vector<const XmlNode*> referred = styles;
    // Loops over `styles`, not `referred`, because the call appends to the latter.
    for (const XmlNode* style : styles)
        CollectReferred(*style, referred);
    CollectReferred(look, referred);

    const auto frame = [&](const Box& box) {
        const double unit = 1 / pixelsPerUnit;
        XmlNode tree{.name = "svg", .line = look.line};
        // The box is in pixels and the viewBox in units: 256 pixels at 2 per unit make 128.
        tree.attributes["viewBox"] = Listed({box.left * unit, box.top * unit, box.Width() * unit, box.Height() * unit});
        XmlNode& definitions = tree.children.emplace_back(XmlNode{.name = "defs"});
        // Filled before the look is added, since that may move the children and leave
        // `definitions` dangling.
        for (const XmlNode* node : referred)
            definitions.children.push_back(*node);
        tree.children.push_back(look);
        return std::make_unique<Svg>(file, std::move(tree), pixelsPerUnit, Svg::Shadows::Off);
    };
    if (window)
        return frame(*window);
    const auto rough = frame({0, 0, 256, 256});
    // The look is the last child. A box of 120 by 60 is later grown by 12 + 120 / 12 = 22 pixels.
    const Box box = rough->Measure(std::array{&rough->Root().children.back()})[0];
    if (box.LongerSide() > LargestTrustedBox) {
        // The renderer overrates what is clipped or much skewed, so a coarse picture has to tell.
        constexpr int Coarseness = 16, Reach = 640;
        // The window given here ends the recursion. At a sixteenth of the scale, a reach of 640
        // stands for 10240 full pixels. The margin of 2 becomes 32 when scaled back.
        const Box ink = Frame(look, pixelsPerUnit / Coarseness, Box{}.Grown(Reach))->Render().InkBounds().Grown(2);
        return frame({ink.left * Coarseness, ink.top * Coarseness, ink.right * Coarseness, ink.bottom * Coarseness});
    }
    // Measuring knows nothing of blurs.
    return frame(box.Grown(12 + box.LongerSide() / 12));
}

std::vector<double> Drawing::Numbers(const XmlNode& node, const std::string& attribute, size_t count) const {
    if (!node.Has(attribute))
        return {};
    const auto numbers = ParseNumbers(node.Get(attribute));
    // An attribute that is there but empty is an error, so callers may use the first number of any
    // result that is not empty.
    if (!numbers || numbers->empty() || (count > 0 ? numbers->size() != count : numbers->size() % 2 != 0))
        throw Error(node, attribute + " must be " +
                              (count == 0   ? "pairs of numbers"
                               : count == 1 ? "a number"
                                            : Concat(count, " numbers")));
    return *numbers;
}

ContentError Drawing::Error(const XmlNode& where, const std::string& message) const {
    // A node that names its own origin is reported there, not in the drawing's file. The caller
    // has to throw the result.
    return {where.origin.empty() ? file : fs::path(where.origin), where.line, message};
}

} // namespace vistrel::tools
