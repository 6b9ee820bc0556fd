#pragma once

#include "pipeline/Job.h"

namespace vistrel::tools {

// The script of a drawing that is a skeleton; there is no such file for any other drawing.
fs::path SkeletonScriptOf(fs::path drawing);

// Writes NAME_ske.json and NAME_tex.png into the folder.
void BuildSkeleton(const fs::path& drawing, const fs::path& sharedScripts, const fs::path& folder, Outputs& outputs);

} // namespace vistrel::tools
