#pragma once

// What callers of the host's operations name, without the records that carry it.

#include <string>
#include <utility>
#include <vector>

namespace vistrel {

struct NativeValue;

// Flags: the analytics services that are to receive an event.
enum class EventPlatform { Adjust = 1, Firebase = 2, UMeng = 4, Vexel = 8 };
constexpr EventPlatform operator|(EventPlatform a, EventPlatform b) {
    return static_cast<EventPlatform>(static_cast<int>(a) | static_cast<int>(b));
}

enum class VexelAgentMediaType { Image = 1, Video = 2 };
enum class VexelAgentMediaPlatform { None, Instagram, Facebook, More };
enum class ReturnState { Normal, Exit, Refresh, Error };

// Maps that keep the order of their entries.
using TextMap = std::vector<std::pair<std::string, std::string>>;
using NativeValueMap = std::vector<std::pair<std::string, NativeValue>>;

} // namespace vistrel
