#include "backdrops/Backdrop.h"

#include "picture/ImageFiles.h"
#include "picture/Svg.h"

namespace vistrel::tools {

bool IsBackdrop(const fs::path& file) {
    return file.extension() == ".svg" && file.parent_path().filename() == "backdrops";
}

void BuildBackdrop(const fs::path& drawing, const fs::path& folder, Outputs& outputs) {
    const Svg svg(drawing, 1, Svg::Shadows::Off);
    outputs.Write(folder / drawing.filename().replace_extension(".jpg"), EncodeJpeg(svg.Render()));
}

} // namespace vistrel::tools
