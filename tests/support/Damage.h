#pragma once

#include <functional>
#include <string_view>

namespace vistrel {

// Hands `accepts` damaged copies of sound bytes, and expects it to take some and refuse some. The sanitizers judge the
// rest: every copy lies in a block of exactly its size, so that a read past its end is caught.
//
// `VISTREL_FUZZ_SECONDS=60 ./check Fuzz` goes on that long after the rounds, with damage that no run has seen.
void Fuzz(std::string_view sound, int rounds, const std::function<bool(std::string_view damaged)>& accepts);

} // namespace vistrel
