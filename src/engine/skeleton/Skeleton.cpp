#include "engine/skeleton/Skeleton.h"

#include "engine/base/Time.h"

namespace vistrel {

void Skeleton::Wake() {
    if (!startAnimation.empty() && Current().empty() && !Play(startAnimation))
        Log::Error(GetNode().Path(), ": the skeleton has no animation \"", startAnimation, "\"");
}

void Skeleton::Update() {
    Advance(Time::Delta());
}

void Skeleton::Draw(DrawList& list) {
    Paint(list, {nullptr, additive ? Blend::Add : Blend::Normal, grey}, color, 1 / pixelsPerUnit);
}

} // namespace vistrel
