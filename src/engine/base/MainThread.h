#pragma once

#include "engine/base/Ref.h"

namespace vistrel {

// The way back from other threads: posted work runs at the start of the next frame, in the order of posting.
class MainThread {
public:
    static bool IsCurrent();
    static void Post(Action work);

    // For the engine. What is posted meanwhile waits for the next call.
    static void RunPosted();
    static void DropPosted();
};

} // namespace vistrel
