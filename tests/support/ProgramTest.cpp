/*
 * Finds play scripts and levels in the source tree and runs the vistrel program on them. Paths
 * start from SourceRoot, which climbs three steps from the test program's own file. Start passes
 * the saves, the shots folder and the local cloud's address on the command line, so several runs
 * in one test share their saves.
 */
#include "support/ProgramTest.h"

namespace vistrel {

std::string SourceRoot() {
    // The tests are built in build/NAME.
    return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path().parent_path();
}

std::string ProgramTest::Shipped(std::string_view name) {
    return Concat(SourceRoot(), "/tests/plays/", name, ".play");
}

std::vector<std::string> ProgramTest::LevelsOf(std::string_view mode) {
    std::set<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(Concat(SourceRoot(), "/content/levels/", mode)))
        if (file.path().extension() == ".svg")
            names.insert(file.path().stem());
    // The set has sorted the names, since a directory is read in no fixed order.
    return {names.begin(), names.end()};
}

std::string ProgramTest::ListOf(const char* folder, const std::string& asset) {
    for (const char* festival : {"Halloween", "Christmas"}) {
        const std::string table =
            Concat(SourceRoot(), "/content/tables/Configs/Festival_", festival, "Config_Android.json");
        // The quotes make it match a whole JSON string, so asset 1 is not found in "12".
        if (files::Read(table).value().find('"' + asset + '"') != std::string::npos)
            return ToLower(festival);
    }
    return folder;
}

std::string ProgramTest::Written(std::string_view script) const {
    const std::string path = dataFolder + "/written.play";
    files::Replace(path, script);
    return path;
}

// Takes the path of a script, such as Written or Shipped returns, and hands back the process
// without waiting for it to end.
Process ProgramTest::Start(const std::string& script, std::string size, std::string language,
                           std::string hostScript) const {
    std::vector<std::string> command{Folders::I().program + "/vistrel",
                                     "--headless",
                                     "--seed",
                                     "1",
                                     "--size",
                                     size,
                                     "--lang",
                                     language,
                                     "--data",
                                     saves,
                                     "--cloud",
                                     cloud.Address(),
                                     "--shots",
                                     shots,
                                     "--script",
                                     script};
    if (!hostScript.empty())
        command.insert(command.end(), {"--host", hostScript});
    return Process(command);
}

} // namespace vistrel
