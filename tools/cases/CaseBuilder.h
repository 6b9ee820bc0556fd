#pragma once

#include "languages/Translations.h"
#include "pipeline/Job.h"

namespace vistrel::tools {

// Whether a drawing is a detective case, by its folder.
bool IsCase(const fs::path& drawing);

// The English texts of a case.
std::vector<LevelText> ListCaseTexts(const fs::path& drawing);

// Writes the picture, its preview, "config.json" and "dsc.json". Refuses a case that is incomplete or unfair.
void BuildCase(const fs::path& drawing, const Translations& translations, Outputs& outputs);

// Checks a case likewise, and draws it with a frame around each clue.
void PreviewCase(const fs::path& drawing, const fs::path& picture);

} // namespace vistrel::tools
