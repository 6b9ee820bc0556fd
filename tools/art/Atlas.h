#pragma once

#include "picture/Image.h"
#include "pipeline/Job.h"

namespace vistrel::tools {

constexpr int UsualPageSize = 2048;

// Draws the sprites of one folder and packs them into NAME.0.png, NAME.1.png ..., which NAME.atlas describes.
void BuildAtlas(const std::vector<fs::path>& sources, const fs::path& name, Outputs& outputs);

struct PackedPicture {
    Image image; // once packed, it lies at its place on the page
    int page = 0;
};

// Gives the pages. The pictures keep their order.
std::vector<Image> PackPictures(std::vector<PackedPicture>& pictures, int pageSize = UsualPageSize);

} // namespace vistrel::tools
