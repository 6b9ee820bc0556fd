#pragma once

#include <string>

namespace vistrel::scenes {

class AuthoringTool;

// By its name on the command line: pages, fixgame, page, rooms or layout. Throws for any other.
AuthoringTool& OpenAuthoringTool(std::string_view name);

// Teaches scripts `author TOOL LEVEL`, and makes F7 go through the tools.
void RegisterAuthoring();

} // namespace vistrel::scenes
