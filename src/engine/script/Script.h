#pragma once

#include "engine/script/Pilot.h"

#include <filesystem>
#include <map>
#include <vector>

namespace vistrel {

// A play written down, a command a line; '#' starts a comment and double quotes keep words together.
//
//     tap PATH            drag PATH DX DY       pinch PATH FACTOR     scroll PATH      back      type TEXT
//     slip PATH DX DY     taps and strays       draw "PATH PATH..."   from one to the next
//     taps WAY            double: from here on, each tap is a double click
//     wait SECONDS        wait PATH             gone PATH             shot NAME
//     expect PATH TEXT    waits until the labels there contain the text
//     check NAME VALUE    waits until that value of the model is so
//     set NAME VALUE      prepares it
//     level MODE ASSET    opens a level directly, locked or not
//     solve               plays the open level to its end
//     call FILE           plays another script, named from this one's folder
//
// The game adds commands, values and modes through ScriptVocabulary.
class Script {
public:
    using Words = std::vector<std::string>;
    using Command = std::function<void(const Words& arguments)>;

    explicit Script(std::string shotFolder);
    Script(const Script&) = delete;

    void Define(std::string name, int argumentCount, Command command);
    // Throws std::runtime_error, with source and line, at the first command that fails.
    void Play(std::string_view text, std::string_view source);
    void PlayFile(const std::string& path);
    // One command with its arguments.
    void Run(const Words& words);

    // For commands: throws unless the word is a whole number.
    static int Integer(const std::string& word);

    Pilot pilot;

protected:
    std::filesystem::path folder; // of the file that is being played

private:
    std::map<std::string, std::pair<int, Command>> commands;
    int depth = 0;
};

} // namespace vistrel
