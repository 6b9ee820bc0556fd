#pragma once

#include <string>
#include <vector>

namespace vistrel {

// What developers want to know about the machine and the process.
namespace machine {

struct Fact {
    std::string caption;
    std::string value; // "unknown" where the machine does not tell
};
using Facts = std::vector<Fact>;

Facts MemoryFacts();
Facts SystemFacts();
// Of the library that the engine stands on.
std::string EngineVersion();

enum class Reachability { None, Carrier, LocalNetwork };
// By the interfaces that are up; nothing is sent.
Reachability NetworkReachability();

int ProcessorCount();
// The processor time of all processes, since the machine started.
double BusySeconds();

} // namespace machine

} // namespace vistrel
