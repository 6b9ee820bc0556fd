#include "levels/LevelPicture.h"

#include "base/Strings.h"
#include "levels/Targets.h"
#include "picture/Fonts.h"
#include "picture/Kit.h"

#include <array>

namespace vistrel::tools {
namespace {

constexpr int IconSide = 192;

Svg Load(const fs::path& file, const LevelMode& mode, double pixelsPerUnit, Copy copy) {
    XmlNode tree = ReadSvg(file);
    if (mode.rules.search == LevelRules::Search::Differences)
        SelectCopy(tree, copy);
    const auto shadows = tree.Has("data-difficulty") ? Svg::Shadows::Off : Svg::Shadows::On;
    return Svg(file, std::move(tree), pixelsPerUnit, shadows);
}

// The box in which two images differ by more than the renderer's rounding.
Box ChangedBounds(const Image& first, const Image& second, Box within) {
    const Image a = first.Cropped(within), b = second.Cropped(within);
    Box changed;
    for (int y = within.top; y < within.bottom; ++y)
        for (int x = within.left; x < within.right; ++x)
            if (a.At(x, y).DiffersFrom(b.At(x, y)))
                changed = changed.Union({x, y, x + 1, y + 1});
    return changed;
}

} // namespace

LevelPicture::LevelPicture(const std::filesystem::path& file, const LevelMode& mode, double pixelsPerUnit)
    : mode(mode), pixelsPerUnit(pixelsPerUnit), svg(Load(file, mode, pixelsPerUnit, Copy::First)),
      targets(FindTargets(svg.Root())) {
    const Box play = PlayArea();
    if (Bounds().Intersection(play) != play || Bounds().left + Bounds().right != play.right ||
        Bounds().top + Bounds().bottom != play.bottom)
        throw svg.Error(svg.Root(), "the viewBox must reach equally far beyond opposite sides of the play area, 0 0 " +
                                        std::to_string(Rules().playArea.Width()) + " " +
                                        std::to_string(Rules().playArea.Height()));
    ReadBackground();
    Walk(svg.Root());
    FlushScenery();

    whole = Background();
    for (const Sheet& sheet : sheets)
        whole.Draw(sheet.image);
    if (Rules().search == LevelRules::Search::Differences)
        RenderSecondCopy(file);
}

void LevelPicture::RenderSecondCopy(const fs::path& file) {
    const Svg second = Load(file, mode, pixelsPerUnit, Copy::Second);
    secondCopy = Background();
    for (Sheet& sheet : sheets) {
        if (sheet.IsTarget())
            sheet.other = second.Render(std::array{second.Find(sheet.id)});
        secondCopy.Draw(sheet.IsTarget() ? sheet.other : sheet.image);
    }
    for (Sheet& sheet : sheets) {
        if (!sheet.IsTarget())
            continue;
        const Box own = ChangedBounds(sheet.image, sheet.other, sheet.image.Bounds().Union(sheet.other.Bounds()));
        sheet.change = ChangedBounds(whole, secondCopy, own);
    }
}

std::vector<const Sheet*> LevelPicture::TargetsInOrder() const {
    const std::vector<std::string> pinned = SplitAtAny(svg.Root().Get("data-order"), Blanks);
    for (const std::string& id : pinned)
        if (std::ranges::find(sheets, id, &Sheet::id) == sheets.end())
            throw svg.Error(svg.Root(), "data-order names \"" + id + "\", which is no target");
    std::vector<const Sheet*> order;
    for (const Sheet& sheet : sheets)
        if (sheet.IsTarget())
            order.push_back(&sheet);
    std::ranges::stable_sort(order, {}, [&](const Sheet* sheet) {
        return std::pair(std::ranges::find(pinned, sheet->id) - pinned.begin(), Digest(sheet->id));
    });
    return order;
}

Box LevelPicture::PlayArea() const {
    const Box& units = Rules().playArea;
    return {Round(units.left * pixelsPerUnit), Round(units.top * pixelsPerUnit), Round(units.right * pixelsPerUnit),
            Round(units.bottom * pixelsPerUnit)};
}

void LevelPicture::ReadBackground() {
    backgroundName = svg.Root().Get("data-background", "#FFFFFF");
    if (backgroundName.size() != 7 || backgroundName[0] != '#' ||
        backgroundName.find_first_not_of("0123456789abcdefABCDEF", 1) != std::string::npos)
        throw svg.Error(svg.Root(), "data-background must look like \"#EBC795\"");
    const auto channel = [&](size_t at) {
        return static_cast<uint8_t>(std::stoi(backgroundName.substr(at, 2), nullptr, 16));
    };
    background = {channel(5), channel(3), channel(1), 255};
}

bool LevelPicture::IsTarget(const XmlNode& node) const {
    return std::ranges::find(targets, &node) != targets.end();
}

bool LevelPicture::HoldsCutOut(const XmlNode& node) const {
    return std::ranges::any_of(node.children, [&](const XmlNode& child) {
        return Svg::IsDrawn(child) && (IsTarget(child) || child.Has("data-animate") || HoldsCutOut(child));
    });
}

void LevelPicture::Walk(const XmlNode& node) {
    if (!Svg::IsDrawn(node))
        return;
    if (IsTarget(node) || node.Has("data-animate"))
        return AddCutOut(node);
    if (&node != &svg.Root() && !HoldsCutOut(node))
        return pendingScenery.push_back(&node);
    for (const XmlNode& child : node.children)
        Walk(child);
}

void LevelPicture::FlushScenery() {
    if (Image image = svg.Render(pendingScenery); !image.IsEmpty())
        sheets.push_back({std::move(image)});
    pendingScenery.clear();
}

void LevelPicture::AddCutOut(const XmlNode& node) {
    if (HoldsCutOut(node))
        throw svg.Error(node, "an animated group cannot hold a target or another animated thing: "
                              "put that after the group, with a data-animate of its own");
    Sheet sheet{.element = &node};
    ReadMotion(sheet);
    const Svg::Object* object = svg.FindObject(node);
    if (IsTarget(node))
        sheet.id = node.Get("id");
    sheet.emoji = object ? object->emoji : node.Get("data-emoji");

    // A target is also shown alone, so one that stays where it is leaves its shadow to the scenery.
    const XmlNode* drawn = &node;
    if (object && object->hasShadow && sheet.animations.empty() && !mode.targetsVanish) {
        pendingScenery.push_back(&node.children.front());
        drawn = &node.children.back();
    }
    FlushScenery();

    sheet.image = svg.Render(std::array{drawn});
    if (sheet.image.IsEmpty() && (Rules().HasNamedTargets() || !sheet.IsTarget()))
        throw svg.Error(node, "nothing of this can be seen in the picture");
    for (const Animation& animation : sheet.animations)
        if (animation.kind == Animation::Kind::Frames)
            RenderFrames(sheet, animation.frames);
    if (sheet.IsTarget() && Rules().HasNamedTargets())
        sheet.icon = RenderIcon(node);
    sheets.push_back(std::move(sheet));
}

Image LevelPicture::RenderIcon(const XmlNode& target) const {
    const Svg::Object* object = svg.FindObject(target);
    if (object && !target.Has("data-icon"))
        return FindColourGlyph(object->emoji)->Fitted(IconSide);
    const XmlNode& drawing = target.Has("data-icon") ? *svg.Find(ReferredId(target.Get("data-icon"))) : target;
    Image icon = svg.RenderIcon(drawing, IconSide);
    if (icon.IsEmpty())
        throw svg.Error(target, "the icon of \"" + target.Get("id") + "\" shows nothing");
    return icon;
}

void LevelPicture::ReadMotion(Sheet& sheet) const {
    const XmlNode& node = *sheet.element;
    try {
        sheet.animations = ParseAnimations(node.Get("data-animate"));
    } catch (const std::invalid_argument& error) {
        throw svg.Error(node, std::string("data-animate: ") + error.what());
    }
    const auto pivot = ParseNumbers(node.Get("data-pivot", "0.5 0.5"));
    if (!pivot || pivot->size() != 2)
        throw svg.Error(node, "data-pivot must be two numbers, like \"0.5 1\"");
    sheet.pivot = {pivot->at(0), pivot->at(1)};
}

Image LevelPicture::RenderAs(const Svg::Object& object, const std::string& emoji) {
    svg.Show(object, emoji);
    Image image = svg.Render(std::array<const XmlNode*, 1>{object.group});
    svg.Show(object, object.emoji);
    return image;
}

void LevelPicture::RenderFrames(Sheet& sheet, const std::vector<std::string>& emoji) {
    const Svg::Object* object = svg.FindObject(*sheet.element);
    if (!object || !sheet.frames.empty())
        throw svg.Error(*sheet.element, "data-animate: frames are for a text that is one emoji, and only once");

    Box common = sheet.image.Bounds();
    for (const std::string& frame : emoji)
        common = common.Union(sheet.frames.emplace_back(RenderAs(*object, frame)).Bounds());

    sheet.image = sheet.image.Cropped(common);
    for (Image& frame : sheet.frames)
        frame = frame.Cropped(common);
}

} // namespace vistrel::tools
