#pragma once

#include "levels/Animation.h"
#include "levels/LevelMode.h"
#include "picture/Svg.h"

namespace vistrel {

// One sheet of a level picture: a target, an animated thing, or all the still scenery between two of those.
struct Sheet {
    Image image;
    const XmlNode* element = nullptr; // none for still scenery
    std::string id;                   // of a target
    std::string emoji;
    std::vector<Animation> animations;
    std::vector<Image> frames; // of a frame animation; all as large as the image
    Point pivot{0.5, 0.5};     // from left and bottom
    Image other;               // what the second copy of a differences level has in a target's place
    Image icon;                // a target without its shadow, in modes where the image has that

    bool IsTarget() const { return !id.empty(); }
};

// A level's SVG file, drawn as a stack of transparent sheets from back to front.
// The checker and the bundles of all modes are made from these.
class LevelPicture {
public:
    LevelPicture(const std::filesystem::path& file, const LevelMode& mode, double pixelsPerUnit);

    const Svg& Source() const { return svg; }
    const std::vector<Sheet>& Sheets() const { return sheets; }
    const Box& Bounds() const { return svg.Bounds(); }
    double PixelsPerUnit() const { return pixelsPerUnit; }
    const LevelRules& Rules() const { return mode.rules; }

    // In pixels.
    Box PlayArea() const;

    // As "#RRGGBB".
    const std::string& BackgroundName() const { return backgroundName; }
    Image Background() const { return Image(Bounds(), background); }

    // The whole picture, with everything at rest.
    const Image& Whole() const { return whole; }

private:
    void ReadBackground();
    bool IsTarget(const XmlNode& node) const;
    bool HoldsCutOut(const XmlNode& node) const;
    void Walk(const XmlNode& node);
    void FlushScenery();
    void AddCutOut(const XmlNode& node);
    void ReadMotion(Sheet& sheet) const;
    Image RenderAs(const Svg::Object& object, const std::string& emoji);
    void RenderFrames(Sheet& sheet, const std::vector<std::string>& emoji);

    const LevelMode& mode;
    double pixelsPerUnit;
    Svg svg;
    std::string backgroundName;
    Pixel background;
    std::vector<const XmlNode*> pendingScenery;
    std::vector<Sheet> sheets;
    Image whole;
};

} // namespace vistrel
