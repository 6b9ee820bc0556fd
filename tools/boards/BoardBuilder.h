#pragma once

#include "pipeline/Job.h"

namespace vistrel::tools {

// A drawing with a group "things" becomes the endless mode's bundle. Any other is the picture of a timed level: it is
// cut into pictures under "Boards/NAME/", and the template "Boards/NAME" puts them together again.
void BuildBoard(const fs::path& drawing, Outputs& outputs);

} // namespace vistrel::tools
