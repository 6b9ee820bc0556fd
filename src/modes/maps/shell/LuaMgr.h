#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Single.h"

namespace vistrel::maps {

// Spares: the hooks of a scripting layer, which the shell calls after its own listeners. The game itself sets none.
struct LuaMgr : Single<LuaMgr> {
    std::function<void(float delta, float unscaledDelta)> luaUpdate;
    Action luaLateUpdate;
    std::function<void(float step)> luaFixedUpdate;
    Action luaOneSecondUpdate;
    std::function<void(bool focused)> luaOnApplicationFocus;
    Action luaOnApplicationPause;
    Action luaOnApplicationQuit;
};

} // namespace vistrel::maps
