/*
 * Reads a drawing and the script beside it, has a Figure built from the two, and writes the result
 * as a data file and a picture named after the drawing.
 */
#include "skeletons/SkeletonBuilder.h"

#include "base/Strings.h"
#include "picture/ImageFiles.h"
#include "picture/Kit.h"
#include "skeletons/Figure.h"

namespace vistrel::tools {

fs::path SkeletonScriptOf(fs::path drawing) {
    return drawing.replace_extension(".skeleton");
}

void BuildSkeleton(const fs::path& drawing, const fs::path& sharedScripts, const fs::path& folder, Outputs& outputs) {
    XmlNode tree = ReadSvg(drawing);
    // A drawing without the attribute has 2 pixels for a unit; text that is not a number becomes 0
    // and is refused below.
    const double density = ParseDouble(tree.Get("data-density", "2")).value_or(0);
    if (density <= 0)
        throw ContentError(drawing, tree.line, "data-density is the number of pixels for a unit");
    const Svg svg(drawing, std::move(tree), density, Svg::Shadows::Off);
    const Figure::Built built =
        Figure(svg, svg.Root(), density).Build({}, ReadSentences(SkeletonScriptOf(drawing)), sharedScripts);
    const std::string name = drawing.stem();
    outputs.Write(folder / (name + "_ske.json"), built.data.Dump());
    outputs.Write(folder / (name + "_tex.png"), EncodePng(built.sheet));
}

} // namespace vistrel::tools
