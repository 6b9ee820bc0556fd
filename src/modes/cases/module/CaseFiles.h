#pragma once

#include "modes/cases/module/BuildConfig.h"

#include <map>

namespace vistrel::cases {

// A rectangle of a case's picture, in its pixels, from the top left corner.
struct GameObjInfo {
    std::string name;
    int width = 0;
    int height = 0;
    float dx = 0;
    float dy = 0;
    std::string nodeName;
    bool target = false;
};

// "config.json": where the answers lie.
struct GameConfig {
    // Throws std::runtime_error when the text is not of that form.
    static GameConfig Parse(std::string_view text);

    int version = 1;
    int width = 0;
    int height = 0;
    float scale = 1;
    std::vector<GameObjInfo> part;
    std::vector<std::string> hideList;
    std::map<std::string, std::vector<std::string>> decrypt; // node names, by the doubt's number from "1"
};

// The texts of "dsc.json" in one language.
struct GameBean {
    // What the language lacks comes from English, else from any language. Throws std::runtime_error when there is no
    // doubt, or one without a truth or a hint.
    static GameBean Parse(std::string_view text, std::string_view language);

    int count() const { return static_cast<int>(doubts.size()); }

    std::string title;
    std::string storyDsc;
    std::string locationDsc;
    std::string timeDsc;
    std::vector<std::string> doubts;
    std::vector<std::string> turly; // the truth that each answer reveals
    std::vector<std::string> tips;
};

// Both files of a case, in the current language.
struct CaseFiles {
    // Throws std::runtime_error when the case cannot be played, as when no node answers a doubt.
    static CaseFiles Read(int resIndex);

    GameConfig config;
    GameBean bean;
};

// For the content check.
void CheckCases(std::vector<std::string>& problems);

} // namespace vistrel::cases
