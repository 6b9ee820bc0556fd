#pragma once

#include "pipeline/Job.h"

namespace vistrel::tools {

struct TextSources {
    fs::path languages;
    std::vector<fs::path> tables;
    std::vector<fs::path> levels; // their targets need names

    static TextSources In(const fs::path& content);
};

// Writes the index of the languages and, for each of them, a file that holds every key.
void BuildLanguageFiles(const TextSources& sources, const fs::path& folder, Outputs& outputs);

// Throws what BuildLanguageFiles would, but sooner: it only looks at the languages that the game offers.
void CheckTexts(const TextSources& sources);

} // namespace vistrel::tools
