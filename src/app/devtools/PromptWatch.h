#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

class Pilot;

// Watches the prompts, which are the windows that open without being asked for. It logs an error, and so fails a
// scripted play, when two of them are up at once, or one is up while a guide runs.
class PromptWatch : public Component {
public:
    // Declines each prompt that comes, by its own button, until none has come for a moment. Throws at a pile.
    static void Dismiss(Pilot& pilot);

    void LateUpdate() override;

private:
    std::string reported;
};

} // namespace vistrel
