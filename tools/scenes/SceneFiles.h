#pragma once

#include "base/Zip.h"
#include "languages/Translations.h"
#include "scenes/Scene.h"

namespace vistrel::tools {

// Cuts the drawing and reads its script. Throws a ContentError at the first fault.
Scene ReadScene(const std::filesystem::path& drawing, SceneDialect dialect, const Translations& translations);

// What goes into a scene's bundle. A game may add keys of its own to `config` before it packs them.
struct SceneFiles {
    Json config;
    std::vector<ZipEntry> entries; // pictures, skeletons, sounds, hints and the order of the bar

    explicit SceneFiles(Scene& scene);
    std::string Pack() const;
};

// A room as it begins, or with everything shown and hidden that the script shows and hides.
Image DrawRoom(const Scene& scene, int room, bool inTheEnd);

} // namespace vistrel::tools
