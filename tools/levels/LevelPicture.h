#pragma once

#include "levels/Animation.h"
#include "levels/LevelMode.h"
#include "picture/Svg.h"

namespace vistrel::tools {

// One sheet of a level picture: a target, an animated thing, or all the still scenery between two of those.
struct Sheet {
    Image image;
    const XmlNode* element = nullptr; // none for still scenery
    std::string id;                   // of a target
    std::string emoji;
    std::vector<Animation> animations;
    std::vector<Image> frames; // of a frame animation; all as large as the image
    Point pivot{0.5, 0.5};     // from left and bottom
    Image icon;                // what the bar shows for a target
    Box change;                // around the pixels in which a difference makes the two copies differ
    Image other;               // what the second copy has in a difference's place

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

    // The targets as the bar lists them and as saves number them. The order says nothing of their places, and does not
    // change when they or the scenery are redrawn.
    std::vector<const Sheet*> TargetsInOrder() const;

    // As "#RRGGBB".
    const std::string& BackgroundName() const { return backgroundName; }
    Image Background() const { return Image(Bounds(), background); }

    // The whole picture, with everything at rest.
    const Image& Whole() const { return whole; }
    // The second copy of a pair of differences.
    const Image& SecondCopy() const { return secondCopy; }

private:
    void ReadBackground();
    bool IsTarget(const XmlNode& node) const;
    bool HoldsCutOut(const XmlNode& node) const;
    void Walk(const XmlNode& node);
    void FlushScenery();
    void AddCutOut(const XmlNode& node);
    void ReadMotion(Sheet& sheet) const;
    Image RenderIcon(const XmlNode& target) const;
    void RenderSecondCopy(const std::filesystem::path& file);
    Image RenderAs(const Svg::Object& object, const std::string& emoji);
    void RenderFrames(Sheet& sheet, const std::vector<std::string>& emoji);

    const LevelMode& mode;
    double pixelsPerUnit;
    Svg svg;
    std::vector<const XmlNode*> targets;
    std::string backgroundName;
    Pixel background;
    std::vector<const XmlNode*> pendingScenery;
    std::vector<Sheet> sheets;
    Image whole;
    Image secondCopy;
};

} // namespace vistrel::tools
