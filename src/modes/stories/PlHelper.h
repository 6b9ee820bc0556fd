#pragma once

#include "modes/stories/StoryProgress.h"

namespace vistrel::stories {

// The stories' analytics events. A position is the index of a question.
struct PlHelper {
    static void TulReport(std::string_view key);
    static void LvStart(const Story& story, int position);
    static void LvCompleted(std::string_view flags, int seconds, const Story& story, int position);
    static void LvExit(const Story& story, int position, int seconds);
    static void ProgreSkip(const Story& story, int position);

    // Spares: nothing in the game calls these.
    static void BtnClickReport(std::string_view key);
};

} // namespace vistrel::stories
