#pragma once

#include "engine/base/Signal.h"
#include "engine/base/Single.h"
#include "engine/scene/Node.h"

namespace vistrel {

// Help while making the game. F1: frame statistics. F2: outlines and names the node under the pointer. F3 and F4:
// slower and faster time. F5: builds the content again and reloads it. F6 is the game's own overlay.
class DeveloperKeys : public Single<DeveloperKeys> {
public:
    // The caches have forgotten the old content: time to make the windows anew.
    Signal<> onContentReloaded;

    // For the engine, after the input of each frame.
    void Step();

private:
    void BuildAndReload();

    Object life;
    Ref<Node> statistics;
    Ref<Node> inspector;
    bool building = false;
};

} // namespace vistrel
