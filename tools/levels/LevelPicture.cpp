#include "levels/LevelPicture.h"

#include "base/Strings.h"

#include <array>

namespace vistrel {

LevelPicture::LevelPicture(const std::filesystem::path& file, const LevelMode& mode, double pixelsPerUnit)
    : mode(mode), pixelsPerUnit(pixelsPerUnit), svg(file, pixelsPerUnit, Svg::Shadows::On) {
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
    return node.Has("id") && svg.FindObject(node);
}

bool LevelPicture::HoldsCutOut(const XmlNode& node) const {
    return std::ranges::any_of(node.children, [&](const XmlNode& child) {
        return Svg::IsDrawn(child) && (IsTarget(child) || child.Has("data-animate") || HoldsCutOut(child));
    });
}

void LevelPicture::Walk(const XmlNode& node) {
    if (!Svg::IsDrawn(node))
        return;
    if (node.name == "text" && node.Has("id"))
        throw svg.Error(node, "the target \"" + node.Get("id") + "\" must be exactly one emoji of the font");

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
    if (object) {
        sheet.id = node.Get("id");
        sheet.emoji = object->emoji;
    }

    // A target is also shown alone, so one that stays where it is leaves its shadow to the scenery.
    const XmlNode* drawn = &node;
    if (object && object->hasShadow && sheet.animations.empty() && !mode.targetsVanish) {
        pendingScenery.push_back(&node.children.front());
        drawn = &node.children.back();
    }
    FlushScenery();

    sheet.image = svg.Render(std::array{drawn});
    if (sheet.image.IsEmpty())
        throw svg.Error(node, "nothing of this can be seen in the picture");
    for (const Animation& animation : sheet.animations)
        if (animation.kind == Animation::Kind::Frames)
            RenderFrames(sheet, animation.frames);
    if (sheet.IsTarget() && mode.targetsVanish && Rules().namedTargets)
        sheet.icon = svg.Render(std::array{&node.children.back()});
    if (sheet.IsTarget() && node.Has("data-other"))
        sheet.other = RenderAs(*object, Trim(node.Get("data-other")));
    sheets.push_back(std::move(sheet));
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

} // namespace vistrel
