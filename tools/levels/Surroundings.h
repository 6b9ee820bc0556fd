#pragma once

#include "base/Zip.h"
#include "picture/Image.h"

namespace vistrel::tools {

// What a wide window shows on both sides of a picture: the drawing between two mirror images, dark and out of focus.
// The game finds it by the name of the main picture.
ZipEntry MakeSurroundings(const std::string& mainName, const Image& drawing);

} // namespace vistrel::tools
