#pragma once

#include "shell/windows/contexts/PromptContexts.h"

namespace vistrel {

// Opens the form that asks what is wrong with a hint, and thanks the player who sends it. It adds the language to
// `about` itself.
void AskForHintFeedback(std::string hint, TipsFeedBackMsg about, Action onSent = {});

} // namespace vistrel
