/*
 * Cuts an element of a drawing at its data-joint nodes into parts, renders what lies between them
 * as pictures, and builds a skeleton's data and sheet from both. The constructor does the cutting
 * and sorting; AtRest and Build only read the outcome. `parts` ends up with parents first and the
 * root at index 0, while `pictures` stays in the order of the walk, which is the order of
 * painting. Pictures name their part until Build turns names into indices.
 */
#include "skeletons/Figure.h"

#include "art/Atlas.h"
#include "base/Strings.h"
#include "picture/Pieces.h"
#include "skeletons/Motions.h"

namespace vistrel::tools {
namespace {

const std::string Root = "root";

} // namespace

// The figure keeps svg by reference and the nodes by address, so the drawing must outlive it.
Figure::Figure(const Svg& svg, const XmlNode& element, double pixelsPerUnit)
    : svg(svg), pixelsPerUnit(pixelsPerUnit), parts{{&element, Root, "", {}}} {
    AddPictures(element, Root, true);
    if (pictures.empty())
        throw svg.Error(element, "the skeleton draws nothing");
    SortParentsFirst();
}

void Figure::AddPictures(const XmlNode& element, const std::string& part, bool isSeen) {
    for (const Piece& piece : SplitIntoPieces(element, [](const XmlNode& node) { return node.Has("data-joint"); })) {
        if (!piece.chosen) {
            // A stretch that renders to nothing gives no picture. One inside an unseen part is
            // kept with isSeen false: AtRest passes over it, but Build still packs it.
            if (Image image = svg.Render(piece.between); !image.IsEmpty())
                pictures.push_back({part, std::move(image), isSeen});
            continue;
        }
        const XmlNode& node = *piece.chosen;
        const std::string name = node.Get("data-part");
        // The root is in `parts` from the start, so "root" is refused as a name too.
        if (name.empty() || std::ranges::count(parts, name, &Part::name) > 0)
            throw svg.Error(node, "a part needs a name of its own in data-part");
        const double alpha = ParseDouble(node.Get("data-alpha", "1")).value_or(1);
        // Without data-parent a part hangs on the one it is drawn in. It may name a part that
        // comes later, which is why the parts are sorted afterwards.
        parts.push_back({&node, name, node.Get("data-parent", part), ReadPoint(svg, node, "data-joint"), alpha});
        // A part with alpha 0 hides all that is drawn inside it, whatever alpha that has. `name`
        // must not be a reference into `parts`, since the recursion grows that vector.
        AddPictures(node, name, isSeen && alpha > 0);
    }
}

void Figure::SortParentsFirst() {
    for (auto next = parts.begin() + 1; next != parts.end(); ++next) {
        // Everything before `next` is in its final place, and the first part whose parent stands
        // there comes next. From root, hand (on arm), arm (on root), the arm is ready first and is
        // rotated forward, giving root, arm, hand.
        const auto ready = std::find_if(next, parts.end(), [&](const Part& part) {
            return std::ranges::find(parts.begin(), next, part.parent, &Part::name) != next;
        });
        if (ready == parts.end())
            throw svg.Error(*next->element, "data-parent names no part, or the part hangs on itself");
        std::rotate(next, ready, ready + 1);
    }
}

Image Figure::AtRest() const {
    Box box;
    for (const Picture& picture : pictures)
        box = picture.isSeen ? box.Union(picture.image.Bounds()) : box;
    Image image(box);
    for (const Picture& picture : pictures)
        if (picture.isSeen)
            image.Draw(picture.image);
    return image;
}

Figure::Built Figure::Build(Point origin, std::span<const Sentence> script,
                            const std::filesystem::path& sharedScripts) const {
    std::vector<std::string> names;
    const auto indexOf = [&](const std::string& name) { return std::ranges::find(names, name) - names.begin(); };
    // Turns a box in pixels into units around `origin` with y upward, so the corner given is the
    // lower left. At 2 pixels per unit with origin (10, 20), a box with left 30 and bottom 50
    // starts at (5, -5).
    const auto place = [&](const Box& box) {
        return Json::Array{box.left / pixelsPerUnit - origin.x, origin.y - box.bottom / pixelsPerUnit,
                           box.Width() / pixelsPerUnit, box.Height() / pixelsPerUnit};
    };

    Json partList;
    for (const Part& part : parts) {
        const bool isRoot = names.empty();
        const Point joint = isRoot ? origin : part.joint;
        // The parent's name is already in `names`, because parents stand first. Joints are in
        // drawing units, not pixels, and are measured from the origin rather than from the
        // parent's joint; the root's comes out as (0, 0).
        partList.Push(Json::Object({{"name", part.name},
                                    {"parent", isRoot ? -1 : indexOf(part.parent)},
                                    {"joint", Json::Array{joint.x - origin.x, origin.y - joint.y}},
                                    {"alpha", part.alpha}}));
        names.push_back(part.name);
    }

    std::vector<PackedPicture> packed;
    for (const Picture& picture : pictures)
        packed.push_back({picture.image});
    std::vector<Image> pages = PackPictures(packed);
    if (pages.size() > 1)
        throw svg.Error(*parts[0].element, "the parts do not fit on one page: lower data-density");

    Json pictureList;
    for (size_t index = 0; index < pictures.size(); ++index) {
        // `packed` runs parallel to `pictures`: one index gives the place in the drawing from the
        // one and the area on the sheet from the other.
        const Box& area = packed[index].image.Bounds();
        pictureList.Push(Json::Object({{"part", indexOf(pictures[index].part)},
                                       {"place", place(pictures[index].image.Bounds())},
                                       {"area", Json::Array{area.left, area.top, area.Width(), area.Height()}}}));
    }
    return {Json::Object({{"bounds", place(AtRest().Bounds())},
                          {"parts", partList},
                          {"pictures", pictureList},
                          {"animations", ReadMotions(script, names, sharedScripts)}}),
            std::move(pages[0])};
}

} // namespace vistrel::tools
