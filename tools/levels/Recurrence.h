#pragma once

#include <filesystem>

namespace vistrel::tools {

// Prints the targets that three levels or more share, and the emoji and kit pieces that stand in a third of them all.
void ReportRecurrence(const std::filesystem::path& content);

} // namespace vistrel::tools
