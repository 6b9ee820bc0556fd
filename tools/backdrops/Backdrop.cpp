/*
 * Renders a drawing once and lets its pixels decide the file format.
 */
#include "backdrops/Backdrop.h"

#include "picture/ImageFiles.h"
#include "picture/Svg.h"

namespace vistrel::tools {

bool IsBackdrop(const fs::path& file) {
    return file.extension() == ".svg" && file.parent_path().filename() == "backdrops";
}

void BuildBackdrop(const fs::path& drawing, const fs::path& folder, Outputs& outputs) {
    Image picture = Svg(drawing, 1, Svg::Shadows::Off).Render();
    // JPEG has no alpha channel, so a single pixel below 255 is enough to choose PNG.
    const bool isOpaque = std::ranges::all_of(picture.Pixels(), [](Pixel pixel) { return pixel.alpha == 255; });
    outputs.Write(folder / drawing.filename().replace_extension(isOpaque ? ".jpg" : ".png"),
                  isOpaque ? EncodeJpeg(picture) : EncodePng(picture));
}

} // namespace vistrel::tools
