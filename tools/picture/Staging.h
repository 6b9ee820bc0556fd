#pragma once

#include "base/Files.h"

#include <set>

namespace vistrel::tools {

// The script of a drawing, if that is a scene.
fs::path SceneScriptOf(fs::path drawing);

// What a scene's script leaves unseen of its drawing: as the scene begins, or in the end, as far as reading the script
// from top to bottom can tell. Of several rooms that is all but the first.
std::set<std::string> HiddenIds(const fs::path& script, bool inTheEnd);

} // namespace vistrel::tools
