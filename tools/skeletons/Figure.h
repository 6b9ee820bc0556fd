#pragma once

#include "base/Sentences.h"
#include "engine/data/Json.h"
#include "picture/Svg.h"

namespace vistrel::tools {

// An element of a drawing, cut into the parts of a skeleton (see content/motions/README.md).
class Figure {
public:
    struct Built {
        Json data;   // NAME_ske
        Image sheet; // NAME_tex
    };

    Figure(const Svg& svg, const XmlNode& element, double pixelsPerUnit);

    Image AtRest() const;
    // `origin` is the point of the drawing that will lie on the skeleton's node.
    Built Build(Point origin, std::span<const Sentence> script, const std::filesystem::path& sharedScripts) const;

private:
    struct Part {
        const XmlNode* element = nullptr;
        std::string name;
        std::string parent;
        Point joint;
        double alpha = 1;
    };
    struct Picture {
        std::string part;
        Image image;
        bool isSeen = true;
    };

    void AddPictures(const XmlNode& element, const std::string& part, bool isSeen);
    void SortParentsFirst();

    const Svg& svg;
    double pixelsPerUnit;
    std::vector<Part> parts;
    std::vector<Picture> pictures;
};

} // namespace vistrel::tools
