#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace vistrel::tools {

namespace fs = std::filesystem;

// The engine's file functions, but they throw a ContentError when they fail.
std::string ReadFile(const fs::path& file);

// Writes aside and renames, so that a running game never reads half a file. Creates the folders on the way.
void ReplaceWith(const fs::path& file, const std::function<void(const fs::path& aside)>& make);
void ReplaceFile(const fs::path& file, std::string_view bytes);
void ReplaceWithLink(const fs::path& file, const fs::path& target);

// Every file below a folder but the hidden ones, sorted; none when there is no such folder.
std::vector<fs::path> ListFiles(const fs::path& folder);
std::vector<fs::path> ListByExtension(const fs::path& folder, const std::string& extension);

} // namespace vistrel::tools
