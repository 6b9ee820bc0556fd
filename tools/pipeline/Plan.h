#pragma once

#include "pipeline/Job.h"

namespace vistrel::tools {

// Every job that a content folder calls for, the slowest kinds first.
std::vector<Job> PlanJobs(const fs::path& content);

} // namespace vistrel::tools
