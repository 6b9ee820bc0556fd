// The half of Svg that talks to the renderer. Each call hands it a small document: the wanted elements, the groups
// around them, and the definitions that they refer to.

#include "base/Strings.h"
#include "picture/Kit.h"
#include "picture/Svg.h"

#include <array>
#include <librsvg/rsvg.h>
#include <set>

namespace vistrel::tools {
namespace {

constexpr int MaxUseDepth = 32;
constexpr const char* LayerProperties[] = {"opacity", "filter", "mask"};

// A parsed document.
class Renderer {
public:
    Renderer(const std::string& source, const fs::path& file) : file(file) {
        GInputStream* stream = g_memory_input_stream_new_from_data(source.data(), std::ssize(source), nullptr);
        handle = rsvg_handle_new_from_stream_sync(stream, nullptr, RSVG_HANDLE_FLAG_UNLIMITED, nullptr, &error);
        g_object_unref(stream);
        ThrowIfFailed();
    }
    Renderer(const Renderer&) = delete;
    ~Renderer() { g_object_unref(handle); }

    // Over what the image already shows, with the document stretched across an area inside it.
    void Draw(Image& image, const Box& area) {
        cairo_surface_t* surface = cairo_image_surface_create_for_data(
            reinterpret_cast<unsigned char*>(&image.At(area.left, area.top)), CAIRO_FORMAT_ARGB32, area.Width(),
            area.Height(), image.Width() * sizeof(Pixel));
        cairo_t* canvas = cairo_create(surface);
        const RsvgRectangle viewport{0, 0, 1.0 * area.Width(), 1.0 * area.Height()};
        rsvg_handle_render_document(handle, canvas, &viewport, &error);
        cairo_destroy(canvas);
        cairo_surface_destroy(surface);
        ThrowIfFailed();
    }

    // The box around an element, with the document stretched across an area.
    Box Measure(const std::string& id, const Box& area) {
        // Even measuring allocates layers as large as the viewport.
        constexpr double Shrink = 16;
        const RsvgRectangle viewport{0, 0, area.Width() / Shrink, area.Height() / Shrink};
        // The first includes strokes, and only the second includes images.
        RsvgRectangle ink{}, shapes{};
        rsvg_handle_get_geometry_for_layer(handle, ("#" + id).c_str(), &viewport, &ink, &shapes, &error);
        ThrowIfFailed();
        const auto whole = [](double value) { return Round(std::clamp(value * Shrink, -1e6, 1e6)); };
        const auto toBox = [&](const RsvgRectangle& r) {
            return Box{whole(r.x), whole(r.y), whole(r.x + r.width), whole(r.y + r.height)};
        };
        return toBox(ink).Union(toBox(shapes)).Moved(area.left, area.top);
    }

private:
    void ThrowIfFailed() {
        if (!error)
            return;
        const std::string message(Trim(error->message));
        g_clear_error(&error);
        throw ContentError(file, 0, "cannot be drawn: " + message);
    }

    const fs::path& file;
    RsvgHandle* handle = nullptr;
    GError* error = nullptr;
};

bool HasOwnLayer(const XmlNode& node) {
    return std::ranges::any_of(LayerProperties, [&](const char* name) { return !Svg::Property(node, name).empty(); });
}

std::string Numbers(std::initializer_list<double> numbers) {
    std::string text;
    for (const double number : numbers)
        text += std::to_string(number) + " ";
    return text;
}

XmlNode WithoutPlacement(XmlNode node) {
    for (const char* name : {"id", "transform", "filter", "mask", "clip-path", "opacity"})
        node.attributes.erase(name);
    return node;
}

} // namespace

// Whether the renderer would make a layer for the element or for anything in it.
bool Svg::NeedsLayer(const XmlNode& node, int depth) const {
    if (HasOwnLayer(node))
        return true;
    if (const XmlNode* used = node.name == "use" && depth < MaxUseDepth ? Find(ReferredId(node.Get("href"))) : nullptr)
        return NeedsLayer(*used, depth + 1);
    return std::ranges::any_of(node.children,
                               [&](const XmlNode& child) { return IsDrawn(child) && NeedsLayer(child, depth); });
}

void Svg::SplitAtLayers(const XmlNode& node, std::vector<const XmlNode*>& pieces) const {
    if (&node != &root && (node.name != "g" || HasOwnLayer(node) || node.Has("class") || !NeedsLayer(node)))
        return pieces.push_back(&node);
    if (&node == &root && HasOwnLayer(node))
        throw Error(root, "opacity, filter and mask belong on a group, not on the root");
    for (const XmlNode& child : node.children)
        if (IsDrawn(child))
            SplitAtLayers(child, pieces);
}

// Writes the parts inside the groups around them, the root left out.
void Svg::WriteInPlace(std::span<const XmlNode* const> parts, std::string& out,
                       const std::function<void(const XmlNode&)>& writePart) const {
    std::vector<const XmlNode*> open;
    const auto closeDownTo = [&](size_t depth) {
        for (; open.size() > depth; open.pop_back())
            open.back()->WriteClosingTag(out);
    };
    for (const XmlNode* part : parts) {
        std::vector<const XmlNode*> around;
        for (const XmlNode* at = Parent(*part); at && at != &root; at = Parent(*at))
            around.insert(around.begin(), at);
        closeDownTo(std::ranges::mismatch(open, around).in1 - open.begin());
        while (open.size() < around.size())
            open.emplace_back(around[open.size()])->WriteOpeningTag(out);
        writePart(*part);
    }
    closeDownTo(0);
}

// A document that shows a window of the picture, in pixels.
std::string Svg::Document(const std::string& body, const Box& window) const {
    std::string definitions = styles;
    std::set<const XmlNode*> written;
    const auto addReferred = [&](const std::string& text) {
        for (size_t at = 0; (at = text.find('#', at)) != text.npos;) {
            const size_t start = ++at;
            const XmlNode* node = Find(text.substr(start, text.find_first_of("\")", start) - start));
            if (!node || node == &root || !written.insert(node).second)
                continue;
            // A pattern or a mask inherits from where it stands, and what a <use> shows does not.
            if (IsDrawn(*node))
                node->Write(definitions);
            else
                WriteInPlace(std::array{node}, definitions, [&](const XmlNode& part) { part.Write(definitions); });
        }
    };
    XmlNode inner{.name = "svg", .attributes = root.attributes};
    inner.attributes["overflow"] = "visible";
    std::string opening;
    inner.WriteOpeningTag(opening);
    addReferred(opening);
    addReferred(body);
    addReferred(definitions); // which grows meanwhile

    const Box view = window.Moved(-bounds.left, -bounds.top);
    return "<svg xmlns='http://www.w3.org/2000/svg' preserveAspectRatio='none' viewBox='" +
           Numbers({1.0 * view.left, 1.0 * view.top, 1.0 * view.Width(), 1.0 * view.Height()}) + "'>" + opening +
           "<defs>" + definitions + "</defs>" + body + "</svg></svg>";
}

std::vector<Box> Svg::Measure(std::span<const XmlNode* const> parts) const {
    std::vector<Box> boxes;
    if (parts.empty())
        return boxes;
    const auto name = [](size_t index) { return "measured." + std::to_string(index); };
    std::string body;
    size_t count = 0;
    WriteInPlace(parts, body, [&](const XmlNode& part) {
        body += "<g id='" + name(count++) + "'>";
        part.Write(body);
        body += "</g>";
    });
    Renderer renderer(Document(body, bounds), file);
    while (boxes.size() < count)
        boxes.push_back(renderer.Measure(name(boxes.size()), bounds));
    return boxes;
}

void Svg::Draw(std::span<const XmlNode* const> parts, const Box& window, Image& image) const {
    const Box area = window.Intersection(image.Bounds());
    if (parts.empty() || area.IsEmpty())
        return;
    std::string body;
    WriteInPlace(parts, body, [&](const XmlNode& part) { part.Write(body); });
    Renderer(Document(body, area), file).Draw(image, area);
}

// A layer is as large as the document's window, whatever it holds. So whatever needs one is drawn by itself, in a
// window that just holds it.
Image Svg::RenderParts(std::span<const XmlNode* const> parts, bool cropped) const {
    std::vector<const XmlNode*> pieces;
    for (const XmlNode* part : parts)
        SplitAtLayers(*part, pieces);
    std::ranges::sort(pieces, {}, [&](const XmlNode* piece) { return places.at(piece).order; });

    const auto isInLayer = [&](const XmlNode* piece) {
        for (const XmlNode* at = Parent(*piece); at; at = Parent(*at))
            if (HasOwnLayer(*at))
                return true;
        return false;
    };
    const bool isSingle = cropped && pieces.size() == 1;
    std::vector<const XmlNode*> windowed;
    std::ranges::copy_if(pieces, std::back_inserter(windowed),
                         [&](const XmlNode* piece) { return isSingle || (NeedsLayer(*piece) && !isInLayer(piece)); });
    std::vector<Box> windows = Measure(windowed);
    for (Box& window : windows) {
        constexpr double BlurReach = 48; // units
        window = window.Grown(Round(BlurReach * pixelsPerUnit) + std::max(window.Width(), window.Height()) / 8);
    }

    Image image(isSingle ? windows[0].Intersection(bounds) : bounds);
    auto plain = pieces.begin();
    for (size_t index = 0; index < windowed.size(); ++index) {
        const auto piece = std::find(plain, pieces.end(), windowed[index]);
        Draw({plain, piece}, bounds, image);
        Draw({piece, 1}, windows[index], image);
        plain = piece + 1;
    }
    Draw({plain, pieces.end()}, bounds, image);
    return image;
}

Image Svg::Render() const {
    return RenderParts(std::array{&root}, false);
}

Image Svg::Render(std::span<const XmlNode* const> parts) const {
    return parts.empty() ? Image() : RenderParts(parts, true).Trimmed();
}

Image Svg::RenderIcon(const XmlNode& node, int side) const {
    // A definition was placed for being shown alone, so it stays as it is.
    bool isDefinition = false;
    for (const XmlNode* at = &node; at; at = Parent(*at))
        isDefinition |= !IsDrawn(*at);
    XmlNode icon =
        isDefinition ? XmlNode{.name = "use", .attributes = {{"href", "#" + node.Get("id")}}} : WithoutPlacement(node);
    for (const XmlNode* at = Parent(node); !isDefinition && at && at != &root; at = Parent(*at)) {
        XmlNode group = WithoutPlacement({.name = "g", .attributes = at->attributes});
        group.children.push_back(std::move(icon));
        icon = std::move(group);
    }
    std::string body = "<g id='icon.whole'>";
    icon.Write(body);
    body += "</g>";

    const Box box = Renderer(Document(body, bounds), file).Measure("icon.whole", bounds);
    if (box.IsEmpty())
        return {};
    // Drawn larger and reduced afterwards, since the measured box is a generous one.
    const int longer = std::max(box.Width(), box.Height());
    Image image({0, 0, 2 * side, 2 * side});
    Renderer(Document(body, Box{0, 0, longer, longer}.Moved(box.left, box.top).Grown(longer / 16 + 2)), file)
        .Draw(image, image.Bounds());
    return image.InkBounds().IsEmpty() ? Image() : image.Fitted(side);
}

} // namespace vistrel::tools
