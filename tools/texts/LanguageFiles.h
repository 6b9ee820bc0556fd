#pragma once

#include "pipeline/Job.h"

namespace vistrel {

struct TextSources {
    fs::path languages;
    std::vector<fs::path> tables;
    std::vector<fs::path> levels; // their targets need names
};

// Writes the index of the languages and, for each of them, a file that holds every key.
void BuildLanguageFiles(const TextSources& sources, const fs::path& folder, Outputs& outputs);

} // namespace vistrel
