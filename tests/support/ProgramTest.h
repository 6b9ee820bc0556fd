#pragma once

#include "cloud/CloudServer.h"
#include "engine/data/Files.h"
#include "support/GameTest.h"
#include "support/Process.h"

namespace vistrel {

// Starts the real program, in a process of its own and beside a local cloud server, to play a script.
class ProgramTest : public GameTest {
public:
    // The path of tests/plays/NAME.play.
    static std::string Shipped(std::string_view name);
    // The names of the sources in content/levels/MODE, without their extension, each once.
    static std::vector<std::string> LevelsOf(std::string_view mode);
    // The mode under which a script opens that level: its folder's, unless a festival lists it.
    static std::string ListOf(const char* folder, const std::string& asset);

protected:
    // The path of a file with that script in it.
    std::string Written(std::string_view script) const;
    Process Start(const std::string& script, std::string size = "270x480", std::string language = "en",
                  std::string hostScript = {}) const;

    const std::string saves = dataFolder + "/player";
    const std::string shots = dataFolder + "/shots";
    CloudServer cloud{Folders::I().content + "/cloud"};
};

// The folder of the repository.
std::string SourceRoot();

} // namespace vistrel
