// An edit of any header in here rebuilds everything, so it holds only those that nearly every file includes anyway.
#include <algorithm>
#include <array>
#include <cmath>
#include <coroutine>
#include <cstdint>
#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

// The content builder and the host share the list above, and do not link the engine.
#ifdef VISTREL_LINKS_ENGINE
#include "engine/base/Log.h"
#include "engine/base/Signal.h"
#include "engine/data/Record.h"
#include "engine/draw/Sprite.h"
#include "engine/motion/Routine.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#endif
