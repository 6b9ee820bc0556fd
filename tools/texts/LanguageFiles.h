#pragma once

#include "pipeline/Job.h"

namespace vistrel::tools {

// All files that hold texts or targets, which need names; none when the folder has no texts.
std::vector<fs::path> ListTextInputs(const fs::path& content);

// Writes the index of the languages and, for each of them, a file that holds every key. Tells of offered languages that
// lack some; they show those in English.
void BuildLanguageFiles(const fs::path& content, Outputs& outputs);

// The English texts by key. Throws what BuildLanguageFiles would.
std::map<std::string, std::string> EnglishTexts(const fs::path& content);

// Prints what a language lacks and what it has too much: a line for each text, with its file and its English. Without a
// code it looks at all languages that the game offers. Tells whether they are complete.
bool ReportTranslation(const fs::path& content, const std::string& code = "");

} // namespace vistrel::tools
