#pragma once

#include "sound/Signal.h"

namespace vistrel::tools {

// Puts `signal` in a soft room whose echo falls by 60 dB in `seconds`, and lengthens it by that echo.
void AddReverb(StereoSignal& signal, double mix, double seconds);

} // namespace vistrel::tools
