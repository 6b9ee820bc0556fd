#pragma once

#include <cstdint>
#include <string_view>

namespace vistrel {

// The start of the game's side of the channel.
class InternalVexelContext {
public:
    // Once, before the scene is built: tells the host that the game runs. Without a host it only warns, and the
    // game ends at the first thing that cannot do without.
    static void Install();
    // A token for a later reply; the first is 2.
    static int64_t NewID();

    // Spares: nothing in the game calls these.
    static bool IsVexelThread();
};

struct InternalDebug {
    // Spares: nothing in the game calls these.
    static void Log(std::string_view message);
};

} // namespace vistrel
