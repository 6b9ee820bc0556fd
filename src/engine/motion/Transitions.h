#pragma once

#include "engine/base/Single.h"
#include "engine/base/Time.h"

namespace vistrel {

// Knows when the interface last moved, which is when a tween that has an end changed something. Endless ones belong to
// pictures that live by themselves.
class Transitions : public Single<Transitions> {
public:
    void Note() { last = Time::UnscaledNow(); }
    double IdleSeconds() const { return Time::UnscaledNow() - last; }

private:
    double last = 0;
};

} // namespace vistrel
