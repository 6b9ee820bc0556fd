#pragma once

#include "engine/base/Ref.h"

namespace vistrel::maps {

// Work for the maps, which any thread may post. The shell runs it at the end of its frame step.
struct MainThreadActionQueue {
    // In the order of posting. What an action posts itself still has its turn, while other threads wait with theirs. An
    // action that throws ends the call, and the rest stays for the next.
    static void Process();

    // Spares: nothing in the game calls these.
    static void Add(Action action);
};

} // namespace vistrel::maps
