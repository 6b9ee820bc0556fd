#pragma once

#include <cstdint>
#include <string_view>

namespace vistrel {

// The start of the game's side of the channel.
class InternalVexelContext {
public:
    // Once, before the scene is built: tells the host that the game runs. Without a host it warns and goes on.
    static void Install();
    static bool IsVexelThread();
    // A token for a later reply; the first is 2.
    static int64_t NewID();
};

struct InternalDebug {
    static void Log(std::string_view message);
};

} // namespace vistrel
