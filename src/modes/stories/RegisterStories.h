#pragma once

namespace vistrel::stories {

void RegisterStories();

} // namespace vistrel::stories
