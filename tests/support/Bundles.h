#pragma once

#include "base/Zip.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Files.h"
#include "engine/draw/Sprite.h"

namespace vistrel {

// Saves a bundle as if it had been downloaded, with a picture of one pixel for each of the sprites.
inline void InstallBundle(const std::string& name, std::vector<tools::ZipEntry> entries,
                          std::initializer_list<const char*> sprites) {
    for (const char* sprite : sprites)
        entries.push_back({Concat("sprites/", sprite, ".png"), Pixels{1, 1, {200, 90, 40, 255}}.EncodePng()});
    files::Replace(ResourcesUtils::GetSavedPathByName(name + ".vexel3d"), tools::PackZip(entries));
}

} // namespace vistrel
