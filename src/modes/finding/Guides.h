#pragma once

#include "engine/motion/Routine.h"

namespace vistrel {

class UITutorialWindow;

// A guide is a routine written in the overlay's steps. It may be stopped at any wait, so what it switches off in a
// level is switched on again by a local's destructor.
using Guide = Routine (*)(UITutorialWindow& overlay);

// Null for an id that has none.
Guide FindGuide(int id);

} // namespace vistrel
