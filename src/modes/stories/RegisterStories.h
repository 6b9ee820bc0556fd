#pragma once

#include <string>
#include <vector>

namespace vistrel::stories {

void RegisterStories();
// For --check-content: the table of stories. The builder has checked what is in each of them.
void CheckStories(std::vector<std::string>& problems);

} // namespace vistrel::stories
