#pragma once

#include "picture/Geometry.h"
#include "pipeline/Job.h"

#include <optional>

// The huge maps: see content/levels/maps/README.md.

namespace vistrel::tools {

// Of either kind.
bool IsMap(const fs::path& drawing);
bool IsClassicMap(const fs::path& drawing);
std::vector<fs::path> ListMapInputs(const fs::path& drawing);

// Writes its records, its list picture and its bundle.
void BuildMap(const fs::path& drawing, Outputs& outputs);
// Writes its bundle and its preview.
void BuildClassicMap(const fs::path& drawing, Outputs& outputs);
// Writes the tables that say where each map's bundle is.
void BuildMapTables(const std::vector<fs::path>& drawings, Outputs& outputs);

// With a point, only one screen around it. False when the map has faults, which are printed.
bool PreviewMap(const fs::path& drawing, const fs::path& picture, std::optional<Point> around = {});

} // namespace vistrel::tools
