#pragma once

#include "sound/Signal.h"

namespace vistrel::tools {

struct Score;

// Plays a score and masters it: reverb, a seamless loop or a clean end, and the loudness of its kind.
StereoSignal MixScore(const Score& score);

} // namespace vistrel::tools
