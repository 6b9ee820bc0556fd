#pragma once

#include "app/App.h"

#include <span>

namespace vistrel {

// What the program was asked to do.
struct CommandLine {
    static const std::string_view usage;

    // Throws std::invalid_argument with a line for the user.
    static CommandLine Parse(std::span<const std::string> arguments);

    AppOptions app;
    std::string script;
    std::string shotFolder = ".";
    std::string shot;
    std::string window;
    std::string levelMode;
    std::string level;
    std::string tool;
    std::string toolLevel;
    std::string language;
    std::string cloud;
    bool checkContent = false;
    bool developer = false;
    bool verbose = false;
    bool help = false;
};

} // namespace vistrel
