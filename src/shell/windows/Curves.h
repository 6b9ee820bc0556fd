#pragma once

#include "engine/base/Single.h"
#include "engine/motion/Ease.h"

namespace vistrel {

// The hand-made curves of the interface's motions, as written in the template "Curves".
class Curves : public Single<Curves> {
public:
    Curves();

    Curve WindowEnterCurve;
    Curve WindowExitCurve;
    Curve ElasticityCurve;
    Curve AttenuationCurve;
    Curve AcquireItemShowCurves;
    Curve TurnTableCurve;
};
extern template class Single<Curves>;

} // namespace vistrel
