#pragma once

#include "base/Zip.h"

namespace vistrel::tools {

class LevelPicture;

// The entries of a level's bundle, as each mode's window reads them: "config.json" and the pictures that it names.
std::vector<ZipEntry> MakeFindObjectsBundle(const LevelPicture& picture);
std::vector<ZipEntry> MakeFindHiddenBundle(const LevelPicture& picture);
std::vector<ZipEntry> MakeFindPictureBundle(const LevelPicture& picture);
std::vector<ZipEntry> MakeDifferencesBundle(const LevelPicture& picture);

} // namespace vistrel::tools
