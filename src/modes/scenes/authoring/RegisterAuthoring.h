#pragma once

#include <string>

namespace vistrel::scenes {

class AuthoringTool;

// By its name on the command line. Throws when there is none of that name.
AuthoringTool& OpenAuthoringTool(std::string_view name);

// For a mode that has a tool of its own. The name is a literal.
void AddAuthoringTool(std::string_view name, AuthoringTool& (*open)());

// Teaches scripts `author TOOL LEVEL`, and makes F7 go through the tools.
void RegisterAuthoring();

} // namespace vistrel::scenes
