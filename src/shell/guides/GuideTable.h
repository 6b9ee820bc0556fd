#pragma once

#include "engine/base/Single.h"
#include "engine/motion/Routine.h"

#include <map>

namespace vistrel {

class UITutorialWindow;

// A guide is a routine written in the overlay's steps. It may be stopped at any wait, so what it switches off in a
// level is switched on again by a local's destructor.
using Guide = Routine (*)(UITutorialWindow& overlay);

// The first-time guides by their ids. Each mode adds its own in its Register function.
class GuideTable : public Single<GuideTable> {
public:
    void Add(int id, Guide guide) { guides[id] = guide; }

    // Null for an id that has none.
    Guide Find(int id) const { return guides.contains(id) ? guides.at(id) : nullptr; }
    const std::map<int, Guide>& All() const { return guides; }

private:
    std::map<int, Guide> guides;
};

} // namespace vistrel
