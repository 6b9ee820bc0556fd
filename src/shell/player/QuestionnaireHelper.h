#pragma once

#include "core/base/OnlineParams.h"

#include <optional>

namespace vistrel {

// A question of the survey.
struct QuestionConfig {
    struct Option {
        int id = 0; // as it is reported
        std::string textKey;
    };

    int id = 0;
    std::string titleKey; // its text may take the price of ad removal
    int maxOption = 0;    // 0: any number may be chosen
    std::vector<Option> options;
};

// The survey: when the menu offers it, where its button leads, and its questions. With `openURL` it is a web page, else
// a window of the game.
struct QuestionnaireHelper {
    // Either the online parameter or the host may offer it, until it has been answered.
    static bool IsOffered(const std::optional<QuestionnaireInfo>& info, bool openURL);
    static void Open(const std::optional<QuestionnaireInfo>& info, bool openURL);
    // Reports the chosen options. Only the first submission does anything; false for the others.
    static bool Submit(const std::vector<int>& optionIDs);

    // Null for an unknown id.
    static const QuestionConfig* GetQuestion(int id);
};

} // namespace vistrel
