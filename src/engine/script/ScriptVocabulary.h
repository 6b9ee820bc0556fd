#pragma once

#include "engine/base/Single.h"
#include "engine/script/Script.h"

namespace vistrel {

// What the game adds to the play language. Each room adds its share in its Register function.
struct ScriptVocabulary : Single<ScriptVocabulary> {
    struct Command {
        int argumentCount = 0;
        std::function<void(Pilot& pilot, const Script::Words& arguments)> run;
    };

    // A value of the model, for `check NAME VALUE` and `set NAME VALUE`. A name can carry an argument behind a colon,
    // as in "stars:findobj"; without one, the argument is empty. Both functions throw when they cannot use their input.
    struct Value {
        std::function<std::string(const std::string& argument)> get;
        std::function<void(const std::string& argument, const std::string& value)> set; // empty: read only
    };

    // A kind of level, for `level MODE ASSET` and `solve`.
    struct Mode {
        // Opens that level, locked or not. Throws when there is none of that name.
        std::function<void(const std::string& asset)> open;
        std::function<bool()> isInPlay;
        // Plays the level that is in play to its end, through real input.
        std::function<void(Pilot& pilot)> solve;
    };

    std::map<std::string, Command> commands;
    std::map<std::string, Value> values;
    std::map<std::string, Mode> modes;
};
extern template class Single<ScriptVocabulary>;

} // namespace vistrel
