/*
 * Turns a <use> of a jointed drawing into a character: a skeleton with its animations, a picture
 * at rest and a record of its place. AddCharacter checks the element, looks for a figure by scale,
 * animations and look, and calls BuildFigure only when there is none yet. BuildFigure writes out
 * the jointed parts, gathers key frames from the drawing and the script, and fills gaps with
 * default animations. Pictures go to the map's cutter and skeletons to its figures, so characters
 * that look alike share one figure.
 */
#include "maps/Map.h"
#include "base/Strings.h"
#include "skeletons/Figure.h"
#include "skeletons/Motions.h"

namespace vistrel::tools {
namespace {

constexpr int MaxUseDepth = 32;

// The depth counts the references followed, not the nesting of groups, so a <use> that leads back
// to itself ends after 32 rounds.
bool HasJoints(const Drawing& drawing, const XmlNode& node, int depth = 0) {
    const XmlNode* used = node.name == "use" && depth < MaxUseDepth ? drawing.Find(node.Get("href")) : nullptr;
    return node.Has("data-joint") || (used && HasJoints(drawing, *used, depth + 1)) ||
           std::ranges::any_of(node.children, [&](const XmlNode& child) { return HasJoints(drawing, child, depth); });
}

// Parts are only seen where they are written out.
void ExposeParts(const Drawing& drawing, XmlNode& node, int depth = 0) {
    if (const XmlNode* used = node.name == "use" && depth < MaxUseDepth ? drawing.Find(node.Get("href")) : nullptr;
        used && HasJoints(drawing, *used)) {
        drawing.Expand(node);
        // What was just written out counts as one reference deeper, which ends the expansion of a
        // drawing that uses itself.
        ++depth;
    }
    for (XmlNode& child : node.children)
        ExposeParts(drawing, child, depth);
}

// The pointer leads into the given list, so a later Push may leave it dangling; callers only test
// it or copy from it at once.
const Json* FindAnimation(const Json& animations, const std::string& name) {
    for (const Json& animation : animations.Items())
        if (animation["name"].AsString() == name)
            return &animation;
    return nullptr;
}

} // namespace

Map::Figure Map::BuildFigure(Element element, const std::vector<std::string>& animations) {
    const XmlNode& source = element.Source();
    const XmlNode& definition = *drawing.Find(source.Get("href"));
    const Sentence blamed{file, source.line};
    std::vector<Sentence> keyFrames;
    for (const std::string& shared : SplitAtAny(definition.Get("data-motions"), ","))
        keyFrames.push_back(blamed.Reworded("use " + shared));
    if (const Sentence* own = Section("figure " + PieceName(source)))
        keyFrames.insert(keyFrames.end(), own->below.begin(), own->below.end());

    ExposeParts(drawing, element.look);
    const double density = SpriteDensity * element.Scale();
    const std::unique_ptr<Svg> svg = drawing.Frame(element.look, density);
    // Figure alone would mean Map::Figure here. The svg is declared first and so outlives the
    // figure, which is still asked for AtRest at the end.
    const tools::Figure figure(*svg, svg->Root(), density);
    auto [data, sheet] = figure.Build({}, keyFrames, MotionsOfMap(file));

    std::vector<std::string> parts;
    for (const Json& part : data["parts"].Items())
        parts.push_back(part["name"].AsString());
    const Json defaults = ReadMotions(std::array{blamed.Reworded("use map")}, parts, MotionsOfMap(file));
    Json all = data["animations"];
    // Having just one of the two is an error only if "stop" is wanted: a figure with its own "on"
    // would otherwise get the default "stop" below.
    if (!FindAnimation(all, "on") != !FindAnimation(all, "stop") && std::ranges::count(animations, "stop") > 0)
        throw drawing.Error(source, "a figure has both \"on\" and \"stop\", or neither");
    for (const std::string& wanted : animations) {
        if (FindAnimation(all, wanted))
            continue;
        // With a part named "lid", a wanted "stop" takes the default "stop-lid" if there is one,
        // and else the plain "stop".
        const Json* withLid = std::ranges::count(parts, "lid") > 0 ? FindAnimation(defaults, wanted + "-lid") : nullptr;
        const Json* usual = withLid ? withLid : FindAnimation(defaults, wanted);
        if (!usual)
            throw drawing.Error(source, "the figure has no animation \"" + wanted + "\"");
        // The copy is renamed so that a "stop-lid" is found as "stop", also when the list names
        // "stop" twice.
        Json animation = *usual;
        animation.Set("name", wanted);
        all.Push(std::move(animation));
    }
    // This must come before the Dump below, or the stored data would lack the added animations.
    data.Set("animations", all);

    const std::string figureName = FreeName(source, figures);
    figures.Set(figureName, Json::Object({{"sheet", cutter.AddPicture(std::move(sheet), &source)},
                                          {"scale", element.Scale()},
                                          {"data", data.Dump()}}));
    return {figureName, all, cutter.AddPicture(figure.AtRest(), &source, Cutter::Kind::Unstored)};
}

Character Map::AddCharacter(Element element, std::vector<std::string> animations, Point from) {
    const XmlNode& source = element.Source();
    if (source.name != "use" || !drawing.Find(source.Get("href")))
        throw drawing.Error(source, "a character must be a <use>");
    std::string key = Concat(element.Scale());
    for (const std::string& animation : animations)
        key += " " + animation;
    element.look.Write(key);
    // The right side of the assignment runs first, so a BuildFigure that throws leaves no empty
    // entry under this key.
    if (!figuresByLook.contains(key))
        figuresByLook[key] = BuildFigure(element, animations);
    const Figure& figure = figuresByLook[key];

    // The game goes by this list: what lists "special" takes taps, for one.
    for (const char* optional : {"idle", "stop2"})
        if (FindAnimation(figure.animations, optional) && std::ranges::count(animations, optional) == 0)
            animations.push_back(optional);
    const double foot = element.foot.value_or(0) + element.z;
    Character character{{}, element.toUnits, {figure.atRest, cutter.OrderOf(element.layer, foot), {}, &source}};
    cairo_matrix_scale(&character.toUnits, 1 / element.Scale(), 1 / element.Scale());
    character.atRest.toUnits = character.toUnits;
    // The first scaling took out the element's scale, which the figure was drawn with; this one
    // goes from units to pixels. At scale 2 the picture has 2.56 pixels to a unit of the look, and
    // each pixel spans 1 / 1.28 = 0.78125 units of the drawing.
    cairo_matrix_scale(&character.atRest.toUnits, 1 / SpriteDensity, 1 / SpriteDensity);

    const Json skeleton = Json::Object({{"SpinePath", figure.name},
                                        {"AnimationNames", Json::Array(animations.begin(), animations.end())},
                                        {"Layer", character.atRest.order}});
    character.record = Json::Object({{"ResName", Concat(figure.name, "_", source.line)},
                                     {"AnimationConfigs", Json::Array{skeleton}},
                                     {"Pos", ToWorld({element.toUnits.x0, element.toUnits.y0}, from)},
                                     {"LookRight", true}});
    SetPlace(character.record, character.toUnits, source);
    return character;
}

} // namespace vistrel::tools
